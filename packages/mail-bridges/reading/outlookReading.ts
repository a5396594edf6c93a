/*
 * Gathers the reading operations of one Outlook mailbox behind a single object, bound to one Graph
 * client and one folder lookup. Message, conversation and gesture work is handed to the
 * neighbouring modules; searching and listing are done here. These local operations send the query
 * as Graph's `$search`, quoted first, and turn absent fields into empty strings or leave them out.
 */
import type { MailboxAccess, MailEnvironment } from "../provider.ts"
import { graphApi, type GraphMessage, type GraphPage } from "./graphApi.ts"
import {
  type MailboxLabel,
  releveBound,
  type ReleveEntry,
  SEARCH_MAX,
  type SearchHit,
  type ThreadGesture,
} from "./messages.ts"
import { outlookFolders } from "./outlookFolders.ts"
import { modifierFilOutlook } from "./outlookGestures.ts"
import {
  anciennePieceOutlook,
  bareRecipients,
  lireAncienMessageOutlook,
  lireFilOutlook,
  lireMessageOutlook,
  pieceOutlook,
} from "./outlookMessages.ts"
import { boiteOutlook } from "./outlookReleve.ts"
import type { ProviderApi, ProviderRequest } from "./providerApi.ts"

/**
 * What can be read, and filed, in one Outlook mailbox. `boite`, `modifierFil` and the two operations named "courrier" use
 * identifiers that last; the others use Graph's ordinary ones. Neither kind serves in place of the other.
 */
export function outlookReading(environment: MailEnvironment, access: MailboxAccess) {
  const graph = graphApi(environment, access)
  // Shared by `boite`, `lireMessageCourrier` and `modifierFil`, so a well-known folder found by
  // one is not asked again by the others for as long as this object lives.
  const folders = outlookFolders(graph)
  return {
    searchEmails: (query: string, maxResults?: number) => searchEmails(graph, query, maxResults),
    listerReleve: (query: string, max?: number) => listerReleve(graph, query, max),
    lireMessage: (messageId: string) => lireAncienMessageOutlook(graph, messageId),
    boite: (curseur?: string) => boiteOutlook(graph, folders, curseur),
    lireMessageCourrier: (messageId: string) => lireMessageOutlook(graph, folders, messageId),
    pieceCourrier: (messageId: string, attachmentId: string) => pieceOutlook(graph, messageId, attachmentId),
    modifierFil: (threadId: string, geste: ThreadGesture) =>
      modifierFilOutlook(graph, folders, threadId, geste),
    readThread: (conversationId: string) => lireFilOutlook(graph, conversationId),
    listFolders: () => listFolders(graph),
    getAttachment: (messageId: string, attachmentId: string) =>
      anciennePieceOutlook(graph, messageId, attachmentId),
  }
}

const SNIPPET_CHARS = 200
const RELEVE_OUTLOOK_PAGE = 50
const FOLDERS_LISTED = 50

/**
 * Answers from one page: 10 hits by default, and a request for 50 is brought down to 20.
 */
async function searchEmails(graph: ProviderApi, query: string, maxResults = 10): Promise<SearchHit[]> {
  const { value: messages = [] } = await graph.ask<GraphPage<GraphMessage>>("searchEmails", {
    path: "/me/messages",
    query: {
      $search: searchText(query),
      $top: Math.min(maxResults, SEARCH_MAX),
      $select: "id,conversationId,from,toRecipients,subject,receivedDateTime,bodyPreview",
    },
  })
  return messages.map((message) => ({
    messageId: message.id ?? "",
    threadId: message.conversationId ?? "",
    from: message.from?.emailAddress?.address ?? "",
    to: bareRecipients(message),
    subject: message.subject ?? "",
    date: message.receivedDateTime ?? "",
    snippet: (message.bodyPreview ?? "").slice(0, SNIPPET_CHARS),
  }))
}

/** Graph takes a search with terms such as `from:` only between double quotes. */
function searchText(query: string): string {
  // A query that is already one quoted string passes unchanged. Otherwise `JSON.stringify` adds
  // the quotes and escapes the inner ones: `subject:"lot 03"` becomes `"subject:\"lot 03\""`. Text
  // such as `"a" OR "b"` is wrapped as well, since a bare quote inside fails the pattern.
  return /^"(?:[^"\\]|\\.)*"$/s.test(query) ? query : JSON.stringify(query)
}

/**
 * Follows pages until the bound is reached or no link is left. With a `max` of 120, pages of 50
 * give 50, 100, then 150 entries, and the final cut returns 120. Without `max` the bound is 200.
 */
async function listerReleve(graph: ProviderApi, query: string, max?: number): Promise<ReleveEntry[]> {
  const bound = releveBound(max)
  const entries: ReleveEntry[] = []
  let request: ProviderRequest | undefined = {
    path: "/me/messages",
    query: {
      $search: searchText(query),
      $top: Math.min(RELEVE_OUTLOOK_PAGE, bound),
      $select: "id,conversationId",
    },
  }
  while (request && entries.length < bound) {
    const page: GraphPage<GraphMessage> = await graph.ask("listerReleve", request)
    for (const { id, conversationId: threadId = "" } of page.value ?? []) {
      // Entries without an identifier are skipped and do not count towards the bound.
      if (id) entries.push({ messageId: id, threadId })
    }
    const next = page["@odata.nextLink"]
    // The link already holds the search, page size and selection, so no query is sent with it.
    request = next ? { path: next } : undefined
  }
  return entries.slice(0, bound)
}

async function listFolders(graph: ProviderApi): Promise<MailboxLabel[]> {
  type Folder = { id?: string; displayName?: string; totalItemCount?: number }
  const { value: folders = [] } = await graph.ask<GraphPage<Folder>>("listFolders", {
    path: "/me/mailFolders",
    query: { $top: FOLDERS_LISTED, $select: "id,displayName,totalItemCount" },
  })
  // `messageCount` is left out when Graph gives no number, so that an unknown count is not taken
  // for an empty folder; a real 0 is kept.
  return folders.map(({ id = "", displayName: name = "", totalItemCount }) => ({
    id,
    name,
    type: "folder",
    ...(typeof totalItemCount === "number" && { messageCount: totalItemCount }),
  }))
}
