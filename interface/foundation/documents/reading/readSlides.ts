/*
 * Reads the texts of a presentation straight from the XML of its slides. `unpackArchive` opens
 * just the files that `SLIDE` matches, the number in their name gives the order, and `textsOf`
 * takes the texts of each.
 */
import { strFromU8 } from "fflate"
import { unpackArchive } from "./unpackArchive.ts"

const SLIDE = /^ppt\/slides\/slide(\d+)\.xml$/
const ENTITIES: Record<string, string> = { "&amp;": "&", "&lt;": "<", "&gt;": ">" }

/** The texts of each slide, in the order of the presentation. */
export function readSlides(bytes: Uint8Array): string[][] {
  const files = unpackArchive(bytes, (name) => SLIDE.test(name))
  return Object.entries(files)
    .map(([name, content]) => ({ number: Number(SLIDE.exec(name)![1]), content }))
    .toSorted((left, right) => left.number - right.number)
    .map(({ content }) => textsOf(strFromU8(content)))
}

function textsOf(xml: string): string[] {
  // Entities are replaced in a single pass, so « &amp;lt; » gives « &lt; » and is not decoded
  // again into « < ». A slide with blank texts alone gives an empty list, and keeps its place.
  return Array.from(xml.matchAll(/<a:t>(.*?)<\/a:t>/gs), ([, text = ""]) =>
    text.replace(/&(?:amp|lt|gt);/g, (entity) => ENTITIES[entity]!).trim(),
  ).filter(Boolean)
}
