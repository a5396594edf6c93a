import { isIsoDate } from "../../calendar/isoDate.ts"
import { BAR_PALETTE, isBarColour } from "../barPalette.ts"
import { lotKey } from "../lots.ts"
import type { PlanningLot, PlanningTask } from "../planning.ts"

/** The lot that a text names by number or designation; "inconnu" when it names none, nothing without a text. */
export function lotFromGesture(
  text: string | null | undefined,
  lots: readonly PlanningLot[],
): PlanningLot | "inconnu" | null {
  if (!text) return null
  const wanted = text
    .trim()
    .toLowerCase()
    .replace(/^lot(?![a-zà-ÿ])\s*/, "")
  if (wanted === "") return "inconnu"
  return (
    lots.find(({ num }) => lotKey(num) === lotKey(wanted)) ??
    lots.find(({ designation }) => designation.toLowerCase().includes(wanted)) ??
    "inconnu"
  )
}

/** A colour, null to remove it, nothing for a text that isn't understood. */
export function colourFromGesture(text: string | null | undefined): string | null | undefined {
  if (!text) return undefined
  const name = text.trim().toLowerCase()
  if (isBarColour(text)) return text
  if (name === "aucune") return null
  return BAR_PALETTE.find(({ nom }) => nom.toLowerCase() === name)?.couleur
}

export interface GestureConstraint extends Pick<PlanningTask, "contrainte"> {
  contrainteLe: string
  imposee: boolean
}

export function constraintFromGesture({
  commenceLe,
  debutLe,
}: {
  commenceLe?: string
  debutLe?: string
}): GestureConstraint | null {
  if (isIsoDate(commenceLe)) {
    return { contrainte: "DOIT_COMMENCER_LE", contrainteLe: commenceLe, imposee: true }
  }
  if (isIsoDate(debutLe)) return { contrainte: "DEBUT_AU_PLUS_TOT_LE", contrainteLe: debutLe, imposee: false }
  return null
}

/** A number as the assistant gave it, made whole and held within bounds. */
export function wholeWithin(value: unknown, missing: number, least: number, most: number): number {
  const number = value == null || value === "" ? missing : Math.round(Number(value))
  return Number.isNaN(number) ? missing : Math.min(most, Math.max(least, number)) || 0
}
