/*
 * Turns the text of a task's predecessors into links, and links back into text. Reading cuts the
 * text into pieces and takes each one through the pattern, the row lookup and the lag conversion;
 * the first refused piece rejects the whole text with its message. Rows exist only in the text:
 * links hold ids, and the caller's two functions translate between them.
 */
import { durationUnitFactor } from "./durations.ts"
import { isLinkType, type TaskLink } from "./planning.ts"
import { quoted } from "./wording.ts"

/** A link that enters a task, which the caller knows. */
export type EnteringLink = Omit<TaskLink, "successeurId">

export type PredecessorReading = { ok: true; liens: EnteringLink[] } | { ok: false; erreur: string }

const MINUS = "−"
/**
 * A unit needs a sign and an amount before it, so « 3 sem » doesn't match. Any two letters pass as
 * a type, and any letters as a unit, so that each gets its own message later.
 */
const PREDECESSOR = /^(\d+)\s*([a-z]{2})?\s*(?:([+\-−])\s*(\d+(?:\.\d+)?)\s*(%|[a-zé.]*))?$/i

/** Reads "3;5DD;7FD+2 j": row numbers, each with an optional link type and lag. */
export function parsePredecessors(
  text: string,
  rowToId: (row: number) => string | null | undefined,
  ownId: string,
): PredecessorReading {
  const liens: EnteringLink[] = []
  const pieces = text.split(/[;,]/).map((piece) => piece.trim())
  // Blank pieces are skipped: an empty text gives no links, and "3;;5" gives two.
  for (const piece of pieces.filter(Boolean)) {
    const lien = readPredecessor(piece, rowToId, ownId, liens)
    if (typeof lien === "string") return { ok: false, erreur: lien }
    liens.push(lien)
  }
  return { ok: true, liens }
}

/** The link, or why the piece is refused. */
function readPredecessor(
  piece: string,
  rowToId: (row: number) => string | null | undefined,
  ownId: string,
  earlier: readonly EnteringLink[],
): EnteringLink | string {
  const parts = PREDECESSOR.exec(piece)
  if (!parts) return `${quoted(piece)} : un prédécesseur s’écrit comme « 3 », « 3DD » ou « 3FD+2 j ».`
  const [, row, typeText = "FD", sign, amount, unit] = parts
  const type = typeText.toUpperCase()
  if (!isLinkType(type)) return `${quoted(piece)} : le lien est FD, DD, FF ou DF.`

  const predecesseurId = rowToId(Number(row))
  if (predecesseurId == null) return `Il n’y a pas de ligne ${row}.`
  if (predecesseurId === ownId) return "Une tâche ne peut pas se précéder elle-même."
  // Compares ids, not typed text: "3" and "03" are the same row.
  if (earlier.some((lien) => lien.predecesseurId === predecesseurId)) {
    return `La ligne ${row} est citée deux fois.`
  }

  if (!sign) return { predecesseurId, type, decalage: 0, decalagePct: null }
  const isPercent = unit === "%"
  const factor = isPercent ? 1 : durationUnitFactor(unit)
  if (factor === null) return `${quoted(piece)} : le décalage se compte en j, sem, mois ou %.`
  const size = Math.round(Number(amount) * factor)
  // Keeps a zero from becoming -0 after a minus sign.
  const lag = sign === "+" || size === 0 ? size : -size
  return { predecesseurId, type, decalage: isPercent ? 0 : lag, decalagePct: isPercent ? lag : null }
}

/** Writes the links that enter a task so that they read back the same. */
export function formatPredecessors(
  liens: readonly EnteringLink[],
  idToRow: (id: string) => number | null | undefined,
): string {
  // Links whose predecessor has no row are left out.
  return liens
    .map((lien) => ({ lien, row: idToRow(lien.predecesseurId) }))
    .filter((entry): entry is { lien: EnteringLink; row: number } => entry.row != null)
    .sort((a, b) => a.row - b.row)
    .map(({ lien, row }) => {
      const lag = lagText(lien)
      // FD goes unwritten only without a lag: "3", but "3FD+2 j".
      return `${row}${lien.type === "FD" && !lag ? "" : lien.type}${lag}`
    })
    .join(";")
}

function lagText({ decalage, decalagePct }: EnteringLink): string {
  // A percent of 0 still replaces `decalage`, so nothing is written whatever the days say.
  const lag = decalagePct ?? decalage
  if (lag === 0) return ""
  return `${lag > 0 ? "+" : MINUS}${Math.abs(lag)}${decalagePct == null ? " j" : "%"}`
}
