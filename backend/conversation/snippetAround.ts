import { foldAccents } from "#common/texts/foldAccents.ts"

const BEFORE = 60
const AFTER = 140

/** The text around the first place that holds the words, given without accents or capitals. */
export function snippetAround(text: string, foldedWords: string): string {
  const line = text.replace(/\s+/g, " ").trim()
  const position = originalPosition(line, foldAccents(line).indexOf(foldedWords))
  const start = Math.max(0, position - BEFORE)
  const end = position + foldedWords.length + AFTER
  return `${start > 0 ? "…" : ""}${line.slice(start, end).trim()}${end < line.length ? "…" : ""}`
}

/** « œ » is one letter in the text and two without its ligature. */
function originalPosition(text: string, foldedPosition: number): number {
  let position = 0
  for (let folded = 0; folded < foldedPosition && position < text.length; position++)
    folded += foldAccents(text[position]!).length
  return position
}
