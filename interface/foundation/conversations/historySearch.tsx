import type { ReactNode } from "react"

export const HISTORY_SEARCH_PAGE_SIZE = 20
/** Keywords offered again, newest first, under `RECENT_KEYWORDS_KEY`. */
export const RECENT_KEYWORDS_MAX = 8
/** A found message is shown by a snippet around the keyword. */
export const HISTORY_SNIPPET_LENGTH = 110
export const HISTORY_SNIPPET_BEFORE = 34
export const HISTORY_SNIPPET_AFTER = 58

/** The text with every occurrence of the keyword marked, whatever its capitals. */
export function highlightKeyword(text: string, keyword: string): ReactNode {
  const wanted = keyword.trim()
  if (!wanted) return text
  const literal = wanted.replace(/[.*+?^${}()|[\]\\]/g, "\\$&")
  // The captured keyword stands between the pieces: one piece in two.
  return text.split(new RegExp(`(${literal})`, "gi")).map((piece, position) =>
    position % 2 === 1 ? (
      <mark key={position} className="conversation-search-modal__highlight">
        {piece}
      </mark>
    ) : (
      piece
    ),
  )
}
