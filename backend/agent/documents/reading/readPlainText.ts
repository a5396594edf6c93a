/*
 * Turns decoded text and markdown bytes into parts; bytes that do not decode give an empty text.
 */
import { decodeText } from "#common/bytes/decodeText.ts"
import type { Part } from "./readDocument.ts"
import { placeSections } from "./sections.ts"

export async function readPlainText(bytes: Uint8Array): Promise<Part[]> {
  return [{ place: "", text: decodeText(bytes) ?? "" }]
}

export async function readMarkdown(bytes: Uint8Array): Promise<Part[]> {
  // The lookahead cuts before a heading and consumes nothing, so « ## Lots » stays at the start of
  // its section.
  const sections = (decodeText(bytes) ?? "").split(/^(?=#{1,6} )/m)
  return placeSections(
    sections.map((section) => {
      const [start = "", marks = "", heading = ""] = /^(#+) (.*)\n?/.exec(section) ?? []
      return { level: marks.length, heading: heading.trim(), text: section.slice(start.length).trim() }
    }),
  )
}
