/*
 * Reads Outlook messages, conversations and attachments through Graph and shapes them into the
 * bridge's own types. Two families stand side by side: one asks for immutable identifiers and
 * works out where the message lies, the other keeps ordinary identifiers and gives fewer fields.
 * Both share the request builders, the attachment listing and `bodyText`, through which each body
 * passes. Absent fields become empty strings, empty lists or the epoch, while a failed request
 * rejects the whole reading.
 */
import { corpsBorne, MAX_THREAD_MESSAGES } from "./boundedText.ts"
import {
  type GraphAttachment,
  type GraphMessage,
  type GraphPage,
  graphPath,
  immutable,
  odata,
  PREFER_IMMUABLE,
} from "./graphApi.ts"
import { stripHtml } from "./htmlText.ts"
import { adresse, type MessagePiece, piecesOutlook, UNKNOWN_TYPE } from "./mailFields.ts"
import type { AttachmentContent, BridgeMessage, ThreadReading } from "./messages.ts"
import type { OutlookFolders } from "./outlookFolders.ts"
import type { ProviderApi, ProviderRequest } from "./providerApi.ts"

const PREFER_TEXT = 'outlook.body-content-type="text"'
const EPOCH = new Date(0).toISOString()

export async function lireMessageOutlook(
  graph: ProviderApi,
  folders: OutlookFolders,
  messageId: string,
): Promise<BridgeMessage> {
  // Both preferences are joined by hand in one header: `immutable` lets the request's own `Prefer`
  // replace its own, so passing this request through it would lose the lasting identifiers.
  const message = await graph.ask<GraphMessage>("lireMessage", {
    path: graphPath`/me/messages/${messageId}`,
    query: {
      $select:
        "id,conversationId,from,toRecipients,ccRecipients,subject,receivedDateTime,sentDateTime,body,hasAttachments,isRead,isDraft,parentFolderId,internetMessageId",
    },
    headers: { Prefer: `${PREFER_TEXT}, ${PREFER_IMMUABLE}` },
  })
  // A folder that is unknown or not followed counts as one where the user filed the message.
  const emplacement = (await folders.natureDuDossier(message.parentFolderId)) ?? "RANGE"
  const pieces = await listPieces(graph, message, "pieces", immutable(attachmentList(messageId)))
  // A sent message is dated by its sending, others by their reception. `||` also passes over an
  // empty string, down to the epoch.
  const date = (emplacement === "ENVOYES" && message.sentDateTime) || message.receivedDateTime || EPOCH
  return {
    messageId,
    threadId: message.conversationId ?? "",
    from: adresse(message.from),
    subject: message.subject ?? "",
    date,
    body: bodyText(message),
    pieces,
    to: (message.toRecipients ?? []).map(adresse).filter(Boolean),
    cc: (message.ccRecipients ?? []).map(adresse).filter(Boolean),
    lu: message.isRead === true,
    archive: emplacement === "ARCHIVE",
    emplacement,
    corbeille: emplacement === "CORBEILLE",
    envoye: emplacement === "ENVOYES",
    ...(typeof message.internetMessageId === "string" && { internetId: message.internetMessageId }),
  }
}

/** The older reading, with Graph's ordinary identifiers. */
export async function lireAncienMessageOutlook(
  graph: ProviderApi,
  messageId: string,
): Promise<BridgeMessage> {
  // No immutable preference here: the identifier received and the attachment identifiers returned
  // are both ordinary ones.
  const message = await graph.ask<GraphMessage>("lireMessage", {
    path: graphPath`/me/messages/${messageId}`,
    query: { $select: "id,conversationId,from,subject,receivedDateTime,body,hasAttachments" },
    headers: { Prefer: PREFER_TEXT },
  })
  return {
    messageId,
    threadId: message.conversationId ?? "",
    from: message.from?.emailAddress?.address ?? "",
    subject: message.subject ?? "",
    date: message.receivedDateTime || EPOCH,
    body: bodyText(message),
    pieces: await listPieces(graph, message, "lireMessage", attachmentList(messageId)),
  }
}

/**
 * Spares a request when the message announces no attachment, so the caller must have selected
 * `hasAttachments`: left out, it reads as none. The request must use the same kind of identifiers
 * as the message.
 */
async function listPieces(
  graph: ProviderApi,
  { hasAttachments }: GraphMessage,
  label: string,
  request: ProviderRequest,
): Promise<MessagePiece[]> {
  if (!hasAttachments) return []
  return piecesOutlook((await graph.ask<GraphPage<GraphAttachment>>(label, request)).value)
}

/**
 * Selects the description only, so that listing attachments does not download their bytes.
 */
function attachmentList(messageId: string): ProviderRequest {
  return {
    path: graphPath`/me/messages/${messageId}/attachments`,
    query: { $select: "id,name,contentType,size" },
  }
}

/**
 * HTML can still arrive: `lireFilOutlook` does not ask for text. Tags are removed before
 * `corpsBorne`, which therefore receives text and not markup.
 */
function bodyText({ body }: GraphMessage): string {
  const content = body?.content ?? ""
  return corpsBorne(body?.contentType?.toLowerCase() === "html" ? stripHtml(content) : content)
}

/** The first messages of a conversation. */
export async function lireFilOutlook(graph: ProviderApi, conversationId: string): Promise<ThreadReading> {
  // Oldest first, so the page holds the beginning of the conversation and the subject is that of
  // its first message. An unknown conversation gives an empty subject and no messages.
  const { value: messages = [] } = await graph.ask<GraphPage<GraphMessage>>("readThread", {
    path: "/me/messages",
    query: {
      // Graph sorts only by what is filtered first: hence a date that every message has passed.
      $filter: `receivedDateTime ge ${EPOCH} and conversationId eq ${odata(conversationId)}`,
      $top: MAX_THREAD_MESSAGES,
      $select: "id,from,toRecipients,subject,receivedDateTime,body",
      $orderby: "receivedDateTime asc",
    },
  })
  return {
    threadId: conversationId,
    subject: messages[0]?.subject ?? "",
    messages: messages.map((message) => ({
      from: message.from?.emailAddress?.address ?? "",
      to: bareRecipients(message),
      date: message.receivedDateTime ?? "",
      body: bodyText(message),
    })),
  }
}

export function bareRecipients({ toRecipients = [] }: GraphMessage): string {
  return toRecipients.map(({ emailAddress }) => emailAddress?.address ?? "").join(", ")
}

export async function pieceOutlook(
  graph: ProviderApi,
  messageId: string,
  attachmentId: string,
): Promise<AttachmentContent> {
  const request = immutable(attachment(messageId, attachmentId))
  // An attachment that carries no `contentBytes` gives empty data and not an error.
  const { name, contentType, contentBytes = "" } = await graph.ask<GraphAttachment>("piece", request)
  return { filename: name || "piece-jointe", mimeType: contentType || UNKNOWN_TYPE, data: contentBytes }
}

/** The older reading, with Graph's ordinary identifiers. */
export async function anciennePieceOutlook(graph: ProviderApi, messageId: string, attachmentId: string) {
  const request = attachment(messageId, attachmentId)
  const { name, contentType, size, contentBytes } = await graph.ask<GraphAttachment>("getAttachment", request)
  // The result has its own shape: the size is given, the content is under `contentBase64`, and the
  // fallback name differs from that of `pieceOutlook`.
  return {
    filename: name || "attachment",
    mimeType: contentType || UNKNOWN_TYPE,
    size: typeof size === "number" ? size : 0,
    contentBase64: contentBytes ?? "",
  }
}

/**
 * No `$select`, so the answer includes the content. Each caller decides whether to add the
 * immutable preference, and both identifiers must be of the kind it chose.
 */
function attachment(messageId: string, attachmentId: string): ProviderRequest {
  return { path: graphPath`/me/messages/${messageId}/attachments/${attachmentId}` }
}
