import { searchForm, type Term, termPattern, termsIn } from "../documents/searchTerms.ts"
import { escapeMarkdown } from "./escapeMarkdown.ts"

const LENGTH = 360
const ROWS = 12
/** Where another subject begins. */
const NUMBERED_HEADING = /^\d+(\.\d+)*\.? \p{Lu}[^.,;:]*\n/u

/** What a passage says of the words looked for, as markdown with those words in bold. */
export function excerptOf(text: string, terms: Term[]): string {
  const lines = text.split("\n")
  return lines.length > 1 && lines.every((line) => line.includes(" | "))
    ? rowsAbout(lines, terms)
    : quote(stretchAbout(text, terms), terms)
}

/** The lines of a paragraph follow one another; the items of a list stay apart. */
function quote(text: string, terms: Term[]): string {
  const items = text.trim().split(/\n(?=\s*[-•*] )/)
  return items
    .map((item) => `> ${emphasise(item.replace(/^\s*[-•*] /, "• ").replace(/\s+/g, " "), terms)}`)
    .join("  \n")
}

/** The rows of a table that hold the most of the words, under the titles of the columns. */
function rowsAbout([titles, ...rows]: string[], terms: Term[]): string {
  const counts = rows.map((row) => termsIn(row, terms).length)
  const most = Math.max(...counts)
  const shown = rows.filter((_, index) => counts[index] === most).slice(0, ROWS)
  const cells = (line: string) => line.split(" | ")
  const width = Math.max(...[titles!, ...shown].map((line) => cells(line).length))
  const toRow = (line: string) =>
    `| ${Array.from({ length: width }, (_, column) => emphasise(cells(line)[column] ?? "", terms)).join(" | ")} |`
  return [toRow(titles!), `|${" --- |".repeat(width)}`, ...shown.map(toRow)].join("\n")
}

/** The shortest way to the most of the words: it starts with the sentence that holds the first one. */
function stretchAbout(text: string, terms: Term[]): string {
  const pieces = text.match(/[^]+?(?:(?<!^\d+)[.!?;]\s+|\n|$)/gm) ?? []
  let best = { found: 0, stretch: text.slice(0, LENGTH) }
  for (let start = 0; start < pieces.length; start++) {
    let stretch = pieces[start]!.slice(0, LENGTH)
    for (const piece of pieces.slice(start + 1)) {
      if (stretch.length + piece.length > LENGTH || NUMBERED_HEADING.test(piece)) break
      stretch += piece
    }
    const found = termsIn(stretch, terms).length
    if (found > 0 && found >= best.found) best = { found, stretch }
  }
  return best.stretch
}

function emphasise(line: string, terms: Term[]): string {
  return escapeMarkdown(line.replaceAll(" | ", " · ")).replace(/[\p{L}\p{N}]+/gu, (word) =>
    searchForm(word).search(termPattern(terms)) === 0 ? `**${word}**` : word,
  )
}
