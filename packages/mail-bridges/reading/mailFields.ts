import type { GmailPart } from "./gmailApi.ts"
import type { GraphAttachment, GraphRecipient } from "./graphApi.ts"

/** An attachment listed with its message, without its content. */
export interface MessagePiece {
  readonly attachmentId: string
  readonly filename: string
  readonly mimeType: string
  readonly size: number
}

export const UNKNOWN_TYPE = "application/octet-stream"

/** The addresses of a header. A comma inside a quoted name does not part them. */
export function listeAdresses(header = ""): string[] {
  const items = [""]
  let quoted = false
  let escaped = false
  for (const character of header) {
    if (character === "," && !quoted) items.push("")
    else items[items.length - 1] += character
    if (character === '"' && !escaped) quoted = !quoted
    escaped = quoted && character === "\\" && !escaped
  }
  return items.map((item) => item.trim()).filter(Boolean)
}

/** Nom <adresse>, or the address alone when the name adds nothing to it. */
export function adresse(recipient: GraphRecipient | undefined): string {
  const { address, name } = recipient?.emailAddress ?? {}
  if (!address) return ""
  return name && name !== address ? `${name} <${address}>` : address
}

/** The instant that the sender wrote, else the one at which the mailbox received the message. */
export function dateIso(dateHeader: string | undefined, internalDate: string | number | undefined): string {
  const written = Date.parse(dateHeader ?? "")
  if (!Number.isNaN(written)) return new Date(written).toISOString()
  const received = Number(internalDate)
  return new Date(Number.isFinite(received) && received > 0 ? received : 0).toISOString()
}

export function piecesGmail(part: GmailPart | undefined): MessagePiece[] {
  return [...gmailParts(part)].flatMap(({ filename, mimeType, body }) =>
    filename && body?.attachmentId
      ? [
          {
            attachmentId: body.attachmentId,
            filename,
            mimeType: mimeType || UNKNOWN_TYPE,
            size: body.size ?? 0,
          },
        ]
      : [],
  )
}

/** The part, then all that it holds, in the order of reading. */
export function* gmailParts(part: GmailPart | undefined): Generator<GmailPart> {
  if (!part) return
  yield part
  for (const inner of part.parts ?? []) yield* gmailParts(inner)
}

export function piecesOutlook(attachments: readonly GraphAttachment[] | undefined): MessagePiece[] {
  return (attachments ?? []).flatMap(({ id, name, contentType, size, "@odata.type": type }) =>
    type === "#microsoft.graph.fileAttachment" && typeof id === "string"
      ? [
          {
            attachmentId: id,
            filename: name || "piece-jointe",
            mimeType: contentType || UNKNOWN_TYPE,
            size: typeof size === "number" ? size : 0,
          },
        ]
      : [],
  )
}
