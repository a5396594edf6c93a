/*
 * Converts a Word file to HTML, cuts it before each heading and flattens the pieces to plain
 * lines, which placeSections places under their headings.
 */
import mammoth from "mammoth"
import type { Part } from "./readDocument.ts"
import { placeSections } from "./sections.ts"

/** A Word document has no pages of its own: its headings say where a text stands. */
export async function readWord(bytes: Uint8Array): Promise<Part[]> {
  const { value: html } = await mammoth.convertToHtml(
    { buffer: Buffer.from(bytes) },
    { convertImage: mammoth.images.imgElement(async () => ({ src: "" })) },
  )
  const sections = html.split(/(?=<h[1-6]>)/).map((section) => {
    const [start = "", level = 0, heading = ""] = /^<h([1-6])>(.*?)<\/h\1>/.exec(section) ?? []
    return { level: Number(level), heading: textOf(heading), text: textOf(section.slice(start.length)) }
  })
  return placeSections(sections)
}

const ENTITIES: Record<string, string> = { "&lt;": "<", "&gt;": ">", "&quot;": '"', "&amp;": "&" }

function textOf(html: string): string {
  // The order matters: cell and paragraph ends become separators before the remaining tags go, and
  // entities are decoded only after that, so a written « &lt;b&gt; » survives as « <b> ».
  return html
    .replace(/(<\/p>)?<\/t[dh]>(?=<t[dh])/g, " | ")
    .replace(/<\/(p|li|tr)>|<[ou]l>|<br \/>/g, "\n")
    .replace(/<li>/g, "- ")
    .replace(/<[^>]*>/g, "")
    .replace(/&(lt|gt|quot|amp);/g, (entity) => ENTITIES[entity]!)
    .replace(/\n{2,}/g, "\n")
    .trim()
}
