import { counted } from "#common/texts/plurals.ts"

const LENGTH = 40_000

/** A long text is read piece by piece; `rest` tells the model where the next one starts. */
export function cutPiece(text: string, start: number): { piece: string; rest: string; summary: string } {
  const piece = text.slice(start, start + LENGTH)
  const end = start + piece.length
  return {
    piece,
    rest: end < text.length ? `[La suite commence à ${end}, sur ${text.length}.]` : "",
    summary: counted(piece.length, "caractère"),
  }
}
