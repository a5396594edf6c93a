/** Months travel as YYYY-MM texts. */
import { MISSING } from "../texts/missing.ts"
import { dayNumber, isoDate } from "./isoDate.ts"

/**
 * UTC here matches the `Date.UTC` in `nameOf`; west of Greenwich, a local zone would show the
 * first of a month as the month before.
 */
const LONG_NAME = new Intl.DateTimeFormat("fr-FR", { month: "long", timeZone: "UTC" })
const SHORT_NAME = new Intl.DateTimeFormat("fr-FR", { month: "short", timeZone: "UTC" })

/** « mars 2025 ». */
export function formatMonth(month: string | null | undefined): string {
  return month ? `${nameOf(month, LONG_NAME)} ${month.slice(0, 4)}` : MISSING
}

/** « janv. », « mars », « juil. ». */
export function formatMonthShort(month: string): string {
  return nameOf(month, SHORT_NAME)
}

/** « d’avril 2025 », « de mars 2025 »; « d’août » with the name alone. */
export function monthPhrase(month: string | null | undefined, nameAlone = false): string {
  // A missing month falls through to `formatMonth` even with `nameAlone`, which gives « de — ».
  const text = month && nameAlone ? nameOf(month, LONG_NAME) : formatMonth(month)
  return /^[aeiouyéèêâàô]/i.test(text) ? `d’${text}` : `de ${text}`
}

export function previousMonth(month: string): string {
  // The day before the first: 2025-01-01 less one is 2024-12-31, cut to 2024-12.
  return isoDate(dayNumber(`${month}-01`) - 1).slice(0, 7)
}

function nameOf(month: string, names: Intl.DateTimeFormat): string {
  return names.format(Date.UTC(2000, Number(month.slice(5, 7)) - 1))
}
