/*
 * Cuts one line out of a message for display, with dots wherever text was left out. The keyword is
 * sought in folded text but the cut is made in the unfolded line, so `foldLetters` has to preserve
 * positions.
 */
import {
  foldLetters,
  HISTORY_SNIPPET_AFTER,
  HISTORY_SNIPPET_BEFORE,
  HISTORY_SNIPPET_LENGTH,
} from "#interface/foundation/conversations/historySearch.tsx"

/** The part of a text to show for a keyword: around its first place, else the beginning. */
export function searchSnippet(text: string, keyword: string, maxLength = HISTORY_SNIPPET_LENGTH): string {
  const line = text.replace(/\s+/g, " ").trim()
  const wanted = foldLetters(keyword.trim())
  const position = wanted ? foldLetters(line).indexOf(wanted) : -1
  if (position < 0) return line.length <= maxLength ? line : `${line.slice(0, maxLength).trimEnd()}...`

  let start = Math.max(0, position - HISTORY_SNIPPET_BEFORE)
  let end = Math.min(line.length, position + wanted.length + HISTORY_SNIPPET_AFTER)
  if (end - start > maxLength) {
    // Too wide a window is centred on the keyword, then pulled back from the end. For a line of
    // 60, a limit of 20 and a keyword of 4 at 50, `centred` is 42 and `start` becomes 40, which
    // fills all 20.
    const centred = Math.max(0, position - Math.floor((maxLength - wanted.length) / 2))
    start = Math.min(centred, Math.max(0, line.length - maxLength))
    end = Math.min(line.length, start + maxLength)
  }
  return `${start > 0 ? "..." : ""}${line.slice(start, end).trim()}${end < line.length ? "..." : ""}`
}
