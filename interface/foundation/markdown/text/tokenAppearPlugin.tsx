import type { ReactNode } from "react"

const STEP_MS = 14
const LONGEST_WAIT_MS = 160

/** Draws the texts of a block, one after the other. */
export interface TextDrawing {
  show(text: string): ReactNode
  /** Counts a text that is drawn as a whole, such as code. */
  pass(text: string): void
}

export const plainTexts: TextDrawing = { show: (text) => text, pass: () => undefined }

/**
 * Words fade in as they come. What each of the last updates brought, from its offset in `updates`, keeps its own
 * elements until it is all there: the next update doesn't cut it short.
 */
export function tokenAppearPlugin(updates: readonly number[], blockStart: number): TextDrawing {
  let at = blockStart
  let order = 0

  const word = (text: string, offset: number) => {
    const delay = Math.min(order++ * STEP_MS, LONGEST_WAIT_MS)
    return (
      <span key={offset} className="llm-token-appear" style={{ animationDelay: `${delay}ms` }}>
        {text}
      </span>
    )
  }

  return {
    pass: (text) => void (at += text.length),
    show(text) {
      const start = at
      at += text.length
      const pieces: ReactNode[] = []
      const cuts = [start, ...updates.filter((offset) => offset > start && offset < at), at]
      for (let index = 0; index < cuts.length - 1; index++) {
        let offset = cuts[index]!
        const piece = text.slice(offset - start, cuts[index + 1]! - start)
        if (offset < updates[0]!) pieces.push(piece)
        else {
          if (updates.includes(offset)) order = 0
          for (const part of piece.match(/\s+|\S+/g) ?? []) {
            pieces.push(word(part, offset))
            offset += part.length
          }
        }
      }
      return pieces
    },
  }
}
