/** The longest duration that a task takes, in working days. */
export const LONGEST_DURATION = 3000

const UNIT_FACTORS: Readonly<Record<string, number>> = {
  "": 1,
  j: 1,
  jr: 1,
  jrs: 1,
  jour: 1,
  jours: 1,
  s: 5,
  sem: 5,
  sems: 5,
  semaine: 5,
  semaines: 5,
  m: 20,
  mo: 20,
  mois: 20,
}

/** Working days in one unit; nothing for an unknown word. */
export function durationUnitFactor(word?: string | null): number | null {
  const unit = (word ?? "").toLowerCase().replace(/\.$/, "")
  return Object.hasOwn(UNIT_FACTORS, unit) ? UNIT_FACTORS[unit]! : null
}

/** Reads "5", "5 j", "1,5 sem" or "2 mois" as whole working days. */
export function parseDuration(text: string): number | null {
  const entry = /^(\d+(?:\.\d+)?)\s*([a-zé.]*)$/i.exec(text.trim().replace(",", "."))
  const factor = entry && durationUnitFactor(entry[2])
  if (!entry || factor == null) return null
  const days = Math.round(Number(entry[1]) * factor)
  return days <= LONGEST_DURATION ? days : null
}

export function formatDuration(days: number): string {
  return `${days} j`
}

/** The planned duration that the schedule counts: whole and never negative. */
export function plannedDays(duree: number): number {
  return Number.isFinite(duree) ? Math.max(0, Math.trunc(duree)) : 0
}
