/*
 * Describes a mail in plain fields and parses raw MIME bytes into that form, leaving out sender,
 * date and HTML, for which `receive` has defaults or adds nothing.
 */
import { simpleParser } from "mailparser"

/** A mail as tests and the demonstration write it. */
export interface MailContent {
  from?: string
  to?: string
  cc?: string
  subject?: string
  text?: string
  html?: string
  /** When it was sent; now, when left out. */
  date?: Date
  messageId?: string
  references?: string
  attachments?: readonly ContentPiece[]
}

export interface ContentPiece {
  name: string
  type: string
  content: Buffer
}

export async function readRawMail(raw: Buffer): Promise<MailContent> {
  const mail = await simpleParser(raw)
  // The parser gives nothing, one object or a list, depending on how often the header occurs; all
  // become one list.
  const people = (name: "to" | "cc") => [mail[name] ?? []].flat().map(({ text }) => text)
  return {
    to: people("to").join(", "),
    cc: people("cc").join(", "),
    subject: mail.subject ?? "",
    text: mail.text ?? "",
    messageId: mail.messageId,
    references: [mail.references ?? []].flat().join(" "),
    attachments: mail.attachments.map(({ filename = "", contentType, content }) => ({
      name: filename,
      type: contentType,
      content,
    })),
  }
}
