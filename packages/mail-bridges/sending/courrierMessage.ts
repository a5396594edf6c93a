import { attachmentPart, base64Lines, encodeEnteteRfc2047, headerLine, mimeMessage } from "./mimeMessage.ts"
import { readRecipients, recipientHeader } from "./recipients.ts"
import type { BridgeSendRequest } from "./sendRequest.ts"

/** Must never change: mails that have left are looked up by it. */
const MAIL_DOMAIN = "courrier.orvel.local"

export interface MessageOptions {
  readonly frontiere: string
  /** Message-ID of the message answered, and its own References header. */
  readonly enReponseA?: string
  readonly references?: string
}

export function messageIdDeTentative(tentative: string): string {
  return `<${tentative}@${MAIL_DOMAIN}>`
}

/** The mail as it leaves. */
export function mimeCourrier(request: BridgeSendRequest, options: MessageOptions): Buffer[] {
  const answered = words(options.enReponseA)
  const headers = [
    ...addressLine("To", request.a),
    ...addressLine("Cc", request.cc),
    headerLine("Subject", [encodeEnteteRfc2047(request.objet)]),
    headerLine("Message-ID", [messageIdDeTentative(request.tentative)]),
    ...(answered.length > 0
      ? [
          headerLine("In-Reply-To", answered),
          headerLine("References", [...words(options.references), ...answered]),
        ]
      : []),
    "MIME-Version: 1.0",
  ]
  const text = {
    headers: ["Content-Type: text/plain; charset=utf-8", "Content-Transfer-Encoding: base64"],
    content: base64Lines(Buffer.from(request.corps).toString("base64")),
  }
  const attachments = request.pieces.map(({ nom, mime, base64 }) =>
    attachmentPart(encodeEnteteRfc2047(nom), mime, base64),
  )
  return mimeMessage(headers, text, attachments, options.frontiere)
}

function addressLine(name: string, addresses: readonly string[]): string[] {
  const recipients = readRecipients(addresses).map(recipientHeader)
  return recipients.length > 0 ? [headerLine(name, recipients, ", ")] : []
}

/** Headers of a received mail may be folded: no line break of theirs passes into ours. */
function words(header = ""): string[] {
  return header.split(/\s+/).filter(Boolean)
}
