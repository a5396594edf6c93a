import type { Part } from "./readDocument.ts"
import { placeSections } from "./sections.ts"

export async function readPlainText(bytes: Uint8Array): Promise<Part[]> {
  return [{ place: "", text: decode(bytes) }]
}

export async function readMarkdown(bytes: Uint8Array): Promise<Part[]> {
  const sections = decode(bytes).split(/^(?=#{1,6} )/m)
  return placeSections(
    sections.map((section) => {
      const [start = "", marks = "", heading = ""] = /^(#+) (.*)\n?/.exec(section) ?? []
      return { level: marks.length, heading: heading.trim(), text: section.slice(start.length).trim() }
    }),
  )
}

/** Older French files are in the encoding of Windows, which no mark announces. */
function decode(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder("utf-16le").decode(bytes)
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder("windows-1252").decode(bytes)
  }
}
