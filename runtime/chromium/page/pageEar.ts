import { PIECE_MARKS, TEXT_KEY, type PageMessage } from "./portScript.ts"

/** Puts together what the page says, piece by piece. */
export function createPageEar(take: (message: PageMessage) => void): (piece: string) => void {
  let pieces: string[] = []
  let longTexts: string[] = []

  function putBack(_key: string, value: unknown): unknown {
    const place = (value as Record<string, unknown> | null)?.[TEXT_KEY]
    return typeof place === "number" ? longTexts[place] : value
  }

  return (piece) => {
    pieces.push(piece.slice(1))
    if (piece.startsWith(PIECE_MARKS.more)) return
    // Joined, a text lets go of its pieces; added up, it would keep them.
    const text = pieces.join("")
    pieces = []
    if (piece.startsWith(PIECE_MARKS.longText)) {
      longTexts.push(text)
      return
    }
    const message = JSON.parse(text, longTexts.length > 0 ? putBack : undefined) as PageMessage
    longTexts = []
    take(message)
  }
}
