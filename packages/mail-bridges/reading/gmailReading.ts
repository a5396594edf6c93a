/*
 * Gathers the reading operations of one Gmail mailbox, plus the one gesture that changes a
 * thread's labels. `gmailReading` makes a single Gmail client and binds it to every operation, so
 * callers pass only ids, queries and cursors. Messages, threads, attachments and mailbox changes
 * are handled by neighbouring modules; searching, listing, labels and thread gestures are done
 * here.
 */
import type { MailboxAccess, MailEnvironment } from "../provider.ts"
import { getHeader, GMAIL_MAILBOX, gmailApi, type GmailMessage } from "./gmailApi.ts"
import { lireFilGmail, lireMessageGmail, pieceGmail } from "./gmailMessages.ts"
import { boiteGmail } from "./gmailReleve.ts"
import { RELEVE_PAGE } from "./mailElement.ts"
import {
  type MailboxLabel,
  releveBound,
  type ReleveEntry,
  SEARCH_MAX,
  type SearchHit,
  type ThreadGesture,
} from "./messages.ts"
import type { ProviderApi } from "./providerApi.ts"

/** What can be read, and filed, in one Gmail mailbox. */
export function gmailReading(environment: MailEnvironment, access: MailboxAccess) {
  const gmail = gmailApi(environment, access)
  return {
    searchEmails: (query: string, maxResults?: number) => searchEmails(gmail, query, maxResults),
    listerReleve: (query: string, max?: number) => listerReleve(gmail, query, max),
    lireMessage: (messageId: string) => lireMessageGmail(gmail, messageId),
    boite: (curseur?: string) => boiteGmail(gmail, curseur),
    modifierFil: (threadId: string, geste: ThreadGesture) => modifierFilGmail(gmail, threadId, geste),
    readThread: (threadId: string) => lireFilGmail(gmail, threadId),
    listLabels: () => listLabels(gmail),
    getAttachment: (messageId: string, attachmentId: string) => pieceGmail(gmail, messageId, attachmentId),
  }
}

/**
 * Gmail's list answers carry only the ids of a message and its thread, which is why a search needs
 * a further request per message while `listerReleve` does not.
 */
interface MessageList {
  readonly messages?: readonly GmailMessage[]
  readonly nextPageToken?: string
}

function searchEmails(gmail: ProviderApi, query: string, maxResults = 10): Promise<SearchHit[]> {
  return gmail.within("searchEmails", async (ask) => {
    const { messages = [] } = await ask<MessageList>({
      path: `${GMAIL_MAILBOX}/messages`,
      query: { q: query, maxResults: Math.min(maxResults, SEARCH_MAX) },
    })
    const hits: SearchHit[] = []
    let failure: unknown
    // Messages are read one after another, so the hits keep the order in which Gmail listed them.
    // An entry without an id is skipped and does not count as a failure.
    for (const { id } of messages) {
      if (!id) continue
      try {
        const message = await ask<GmailMessage>({
          path: `${GMAIL_MAILBOX}/messages/${encodeURIComponent(id)}`,
          query: { format: "metadata", metadataHeaders: ["From", "To", "Subject", "Date"] },
        })
        hits.push(searchHit(id, message))
      } catch (error) {
        // One message out of reach is left out; when none can be read, "nothing found" would be false.
        failure = error
      }
    }
    // If one of three messages fails, the other two are returned; if all three fail, the last
    // error is thrown. An empty list leaves `failure` unset and rightly answers no hits.
    if (failure && hits.length === 0) throw failure
    return hits
  })
}

function searchHit(messageId: string, { threadId = "", snippet = "", payload }: GmailMessage): SearchHit {
  const header = (name: string) => getHeader(payload?.headers, name)
  return {
    messageId,
    threadId,
    from: header("From"),
    to: header("To"),
    subject: header("Subject"),
    date: header("Date"),
    snippet,
  }
}

/**
 * Follows Gmail's pages until the bound is reached or no page is left. With pages of 500 and a
 * bound of 700, it asks for 500 and then for 200, so the last page does not overshoot.
 */
async function listerReleve(gmail: ProviderApi, query: string, max?: number): Promise<ReleveEntry[]> {
  const bound = releveBound(max)
  const entries: ReleveEntry[] = []
  let pageToken: string | undefined
  do {
    const page = await gmail.ask<MessageList>("listerReleve", {
      path: `${GMAIL_MAILBOX}/messages`,
      query: { q: query, maxResults: Math.min(RELEVE_PAGE, bound - entries.length), pageToken },
    })
    for (const { id, threadId = "" } of page.messages ?? []) if (id) entries.push({ messageId: id, threadId })
    // The token alone tells whether more remains: a page without messages adds nothing but does
    // not end the loop while it carries a token.
    pageToken = page.nextPageToken
  } while (pageToken && entries.length < bound)
  return entries
}

async function listLabels(gmail: ProviderApi): Promise<MailboxLabel[]> {
  const { labels = [] } = await gmail.ask<{ labels?: { id?: string; name?: string }[] }>("listLabels", {
    path: `${GMAIL_MAILBOX}/labels`,
  })
  return labels.map(({ id = "", name = "" }) => ({ id, name }))
}

/**
 * Works on the whole thread in one request, not message by message. A gesture that sets neither
 * `lu` nor `archive` changes nothing, so it returns before asking Gmail.
 */
async function modifierFilGmail(gmail: ProviderApi, threadId: string, geste: ThreadGesture): Promise<void> {
  const changes = libellesDuGeste(geste)
  if (changes.addLabelIds.length + changes.removeLabelIds.length === 0) return
  await gmail.ask("modifier", {
    method: "POST",
    path: `${GMAIL_MAILBOX}/threads/${encodeURIComponent(threadId)}/modify`,
    body: changes,
  })
}

/** Reading a thread takes a label away, and so does archiving it. */
function libellesDuGeste({ lu, archive }: ThreadGesture) {
  // Both states are the absence of a label, hence the reversed choice. `{ lu: false, archive: true
  // }` gives `addLabelIds: ["UNREAD"]` and `removeLabelIds: ["INBOX"]`; an undefined field leaves
  // its label alone.
  const changes: Record<"addLabelIds" | "removeLabelIds", string[]> = { addLabelIds: [], removeLabelIds: [] }
  if (lu !== undefined) changes[lu ? "removeLabelIds" : "addLabelIds"].push("UNREAD")
  if (archive !== undefined) changes[archive ? "removeLabelIds" : "addLabelIds"].push("INBOX")
  return changes
}
