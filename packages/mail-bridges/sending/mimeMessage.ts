import { randomBytes } from "node:crypto"

export interface MimePart {
  readonly headers: readonly string[]
  readonly content: Buffer
}

const [CARRIAGE_RETURN, LINE_FEED] = [13, 10]
const LINE_END = "\r\n"
const BASE64_LINE = 76
/** The longest line that every mail server must carry. */
const LONGEST_LINE = 998

/** Drawn anew for each message, so that no content can hold it. */
export function newBoundary(): string {
  return `=_orvel_${randomBytes(16).toString("hex")}`
}

/** The message in buffers that follow each other: joined, large attachments would stand in memory once more. */
export function mimeMessage(
  headers: readonly string[],
  text: MimePart,
  attachments: readonly MimePart[],
  boundary: string,
): Buffer[] {
  if (attachments.length === 0) return [lines(...headers, ...text.headers, "", ""), text.content]
  const multipart = [`Content-Type: multipart/mixed; boundary="${boundary}"`, "", `--${boundary}`]
  return [
    lines(...headers, ...multipart, ...text.headers, "", ""),
    text.content,
    ...attachments.flatMap((attachment) => [
      lines("", "", `--${boundary}`, ...attachment.headers, "", ""),
      attachment.content,
    ]),
    lines("", "", `--${boundary}--`),
  ]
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

export function lines(...texts: string[]): Buffer {
  return Buffer.from(texts.join(LINE_END))
}

/** A base64 text cut into lines that every mail server carries. */
export function base64Lines(base64: string): Buffer {
  const lineEnds = Math.max(0, Math.ceil(base64.length / BASE64_LINE) - 1) * LINE_END.length
  const cut = Buffer.allocUnsafe(base64.length + lineEnds)
  // The text is laid at the end, and each line moved forward into its place.
  cut.write(base64, lineEnds, "latin1")
  let end = 0
  for (let start = lineEnds; start < cut.length; start += BASE64_LINE) {
    if (end > 0) {
      cut[end++] = CARRIAGE_RETURN
      cut[end++] = LINE_FEED
    }
    cut.copyWithin(end, start, start + BASE64_LINE)
    end += BASE64_LINE
  }
  return cut
}

/** As Gmail takes a message inside a JSON request. */
export function rawMessage(message: readonly Buffer[]): string {
  return Buffer.concat(message).toString("base64url")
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
