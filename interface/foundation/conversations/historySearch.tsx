import type { ReactNode } from "react"
import { foldAccents } from "#common/texts/foldAccents.ts"

export const HISTORY_SEARCH_PAGE_SIZE = 20
/** Keywords offered again, newest first, under `RECENT_KEYWORDS_KEY`. */
export const RECENT_KEYWORDS_MAX = 8
/** A found message is shown by a snippet around the keyword. */
export const HISTORY_SNIPPET_LENGTH = 110
export const HISTORY_SNIPPET_BEFORE = 34
export const HISTORY_SNIPPET_AFTER = 58

/** As `foldAccents`, but letter for letter: a place found in it is that place in the text. */
export function foldLetters(text: string): string {
  return text.replace(/\p{L}/gu, (letter) => {
    const folded = foldAccents(letter)
    return folded.length === letter.length ? folded : letter
  })
}

/** The text with every occurrence of the keyword marked, whatever its capitals and accents. */
export function highlightKeyword(text: string, keyword: string): ReactNode {
  const wanted = foldLetters(keyword.trim())
  if (!wanted) return text
  const pieces: ReactNode[] = []
  let end = 0
  for (const beginning of foldLetters(text).split(wanted).slice(0, -1)) {
    const start = end + beginning.length
    const marked = text.slice(start, start + wanted.length)
    pieces.push(
      text.slice(end, start),
      <mark key={start} className="conversation-search-modal__highlight">
        {marked}
      </mark>,
    )
    end = start + wanted.length
  }
  return [...pieces, text.slice(end)]
}
