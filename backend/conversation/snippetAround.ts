/*
 * Cuts a short piece of a message around the first match, on a single line, with an ellipsis on
 * each side where text is left out.
 */
import { foldAccents } from "#common/texts/foldAccents.ts"
import { beginningsOf } from "#backend/storage/selection.ts"

const BEFORE = 60
const AFTER = 140

/** The text around the first word that is one of those looked for. */
export function snippetAround(text: string, words: string): string {
  const line = text.replace(/\s+/g, " ").trim()
  const position = placeOf(beginningsOf(words), line)
  // A match at 100 in a line of 300 gives 40 to 240, with both ellipses.
  const start = Math.max(0, position - BEFORE)
  const end = position + AFTER
  return `${start > 0 ? "…" : ""}${line.slice(start, end).trim()}${end < line.length ? "…" : ""}`
}

function placeOf(beginnings: string[], line: string): number {
  // Each word is folded apart, so the index stays that of the original line even if folding
  // changes a word's length.
  for (const { 0: word, index } of line.matchAll(/[\p{L}\p{N}]+/gu))
    if (beginnings.some((beginning) => foldAccents(word).startsWith(beginning))) return index
  return 0
}
