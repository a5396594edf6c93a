/*
 * Reads one message, one thread or one attachment from Gmail and shapes it for the bridge.
 * Messages and threads are asked for in full format, then their headers, labels and part tree are
 * turned into plain fields. An attachment needs two requests, because its content and its name
 * come from different places.
 */
import { MAX_THREAD_MESSAGES, mentionFilCoupe } from "./boundedText.ts"
import { getHeader, GMAIL_MAILBOX, type GmailMessage, type GmailPart } from "./gmailApi.ts"
import { extractBody } from "./gmailBody.ts"
import { archiveSelonLibelles, emplacementSelonLibelles, isTrashed } from "./gmailLabels.ts"
import { dateIso, gmailParts, listeAdresses, piecesGmail, UNKNOWN_TYPE } from "./mailFields.ts"
import type { AttachmentContent, BridgeMessage, ThreadReading } from "./messages.ts"
import type { ProviderApi, ProviderRequest } from "./providerApi.ts"

export async function lireMessageGmail(gmail: ProviderApi, messageId: string): Promise<BridgeMessage> {
  const message = await gmail.ask<GmailMessage>("lireMessage", fullMessage(messageId))
  // A message that lists no labels is taken as having none: it comes out read, archived and placed
  // in `ARCHIVE`.
  const { payload, labelIds = [] } = message
  const header = (name: string) => getHeader(payload?.headers, name)
  // An empty value means the header is missing, and `internetId` is then left out of the answer
  // rather than given as an empty string.
  const internetId = header("Message-ID")
  return {
    messageId,
    threadId: message.threadId ?? "",
    from: header("From"),
    subject: header("Subject"),
    date: dateIso(header("Date"), message.internalDate),
    body: extractBody(payload),
    pieces: piecesGmail(payload),
    to: listeAdresses(header("To")),
    cc: listeAdresses(header("Cc")),
    lu: !labelIds.includes("UNREAD"),
    archive: archiveSelonLibelles(labelIds) === true,
    emplacement: emplacementSelonLibelles(labelIds),
    corbeille: isTrashed(labelIds),
    envoye: labelIds.includes("SENT"),
    ...(internetId && { internetId }),
  }
}

/** The last messages of a thread, with a word on those before them. */
export async function lireFilGmail(gmail: ProviderApi, threadId: string): Promise<ThreadReading> {
  const thread = await gmail.ask<{ messages?: GmailMessage[] }>("readThread", {
    path: `${GMAIL_MAILBOX}/threads/${encodeURIComponent(threadId)}`,
    query: { format: "full" },
  })
  const all = thread.messages ?? []
  // With 25 messages and a limit of 20, `omitted` is 5: the slice starts at the sixth message,
  // whose body is preceded by the notice. With 20 or fewer it is 0, and neither the notice nor
  // `messagesOmis` appears.
  const omitted = Math.max(0, all.length - MAX_THREAD_MESSAGES)
  const messages = all.slice(omitted).map(({ payload }, index) => ({
    from: getHeader(payload?.headers, "From"),
    to: getHeader(payload?.headers, "To"),
    date: getHeader(payload?.headers, "Date"),
    body: (omitted > 0 && index === 0 ? `${mentionFilCoupe(omitted)}\n\n` : "") + extractBody(payload),
  }))
  // Taken from the first message of the whole thread, even when that message is among those cut
  // off.
  const subject = getHeader(all[0]?.payload?.headers, "Subject")
  return { threadId, subject, messages, ...(omitted > 0 && { messagesOmis: omitted }) }
}

export function pieceGmail(
  gmail: ProviderApi,
  messageId: string,
  attachmentId: string,
): Promise<AttachmentContent> {
  return gmail.within("getAttachment", async (ask) => {
    // Gmail gives the content without its name: the message has it, and a content without a name is still worth having.
    const message = await ask<GmailMessage>(fullMessage(messageId)).catch(() => undefined)
    // Only parts below the payload are searched. A failed message request, or a payload without
    // parts, gives an empty list, and the content is still fetched.
    const inner = message?.payload?.parts?.flatMap((part): GmailPart[] => [...gmailParts(part)]) ?? []
    const part = inner.find(({ body }) => body?.attachmentId === attachmentId)
    const { data = "" } = await ask<{ data?: string }>({
      path: `${messagePath(messageId)}/attachments/${encodeURIComponent(attachmentId)}`,
    })
    // `||` rather than `??` for the type, so that an empty `mimeType` also falls back to
    // `UNKNOWN_TYPE`.
    return { filename: part?.filename ?? "", mimeType: part?.mimeType || UNKNOWN_TYPE, data }
  })
}

/**
 * Encoding keeps the id within one path segment, whatever characters it holds.
 */
const messagePath = (messageId: string) => `${GMAIL_MAILBOX}/messages/${encodeURIComponent(messageId)}`

const fullMessage = (messageId: string): ProviderRequest => ({
  path: messagePath(messageId),
  query: { format: "full" },
})
