import { randomBytes } from "node:crypto"

export interface MimePart {
  readonly headers: readonly string[]
  readonly content: Iterable<string>
}

const LINE_END = "\r\n"
const BASE64_LINE = 76
/** Whole lines, few enough to weigh nothing beside an attachment. */
const BASE64_SLAB = BASE64_LINE * 4_096
/** The longest line that every mail server must carry. */
const LONGEST_LINE = 998

/** Drawn anew for each message, so that no content can hold it. */
export function newBoundary(): string {
  return `=_orvel_${randomBytes(16).toString("hex")}`
}

/** The message, piece after piece: whole, it would stand in memory beside the attachments that it is made of. */
export function* mimeMessage(
  headers: readonly string[],
  text: MimePart,
  attachments: readonly MimePart[],
  boundary: string,
): Generator<string> {
  const multipart = [`Content-Type: multipart/mixed; boundary="${boundary}"`, "", `--${boundary}`]
  yield lines(...headers, ...(attachments.length > 0 ? multipart : []), ...text.headers, "", "")
  yield* text.content
  for (const attachment of attachments) {
    yield lines("", "", `--${boundary}`, ...attachment.headers, "", "")
    yield* attachment.content
  }
  if (attachments.length > 0) yield lines("", "", `--${boundary}--`)
}

export function attachmentPart(name: string, type: string, base64: string): MimePart {
  const quotedName = `"${name.replaceAll("\\", "\\\\")}"`
  return {
    headers: [
      `Content-Type: ${type}; name=${quotedName}`,
      "Content-Transfer-Encoding: base64",
      `Content-Disposition: attachment; filename=${quotedName}`,
    ],
    content: base64Lines(base64),
  }
}

export function* base64Lines(base64: string): Generator<string> {
  for (let start = 0; start < base64.length; start += BASE64_SLAB) {
    if (start > 0) yield LINE_END
    yield base64.slice(start, start + BASE64_SLAB).replace(/.{76}(?=.)/g, `$&${LINE_END}`)
  }
}

/** A header, folded between its words only where one line would be too long to travel. */
export function headerLine(name: string, words: readonly string[], separator = " "): string {
  const line = `${name}: ${words.join(separator)}`
  return line.length <= LONGEST_LINE ? line : `${name}: ${words.join(`${separator.trimEnd()}${LINE_END} `)}`
}

/** Headers carry ASCII only: any other text becomes one encoded word. */
export function encodeEnteteRfc2047(value: string): string {
  // oxlint-disable-next-line no-control-regex -- every ASCII character, control characters included
  return /^[\x00-\x7f]*$/.test(value) ? value : `=?UTF-8?B?${Buffer.from(value).toString("base64")}?=`
}

/** The message's bytes, held once. */
export function messageBytes(message: Iterable<string>): Blob {
  return new Blob(Array.from(message, (text) => new Blob([text])))
}

/** As Gmail takes a message inside a JSON request. */
export async function rawMessage(message: Blob): Promise<string> {
  return Buffer.from(await message.arrayBuffer()).toString("base64url")
}

function lines(...texts: string[]): string {
  return texts.join(LINE_END)
}
