import { dayNumber, isIsoDate, weekdayOf } from "../calendar/isoDate.ts"

/** Sunday first. */
export const WEEKDAY_ABBREVIATIONS = ["dim.", "lun.", "mar.", "mer.", "jeu.", "ven.", "sam."]

export const MONTH_ABBREVIATIONS = [
  "janv.",
  "févr.",
  "mars",
  "avr.",
  "mai",
  "juin",
  "juil.",
  "août",
  "sept.",
  "oct.",
  "nov.",
  "déc.",
]

export function formatDateFr(date?: string | null): string {
  return date ? `${date.slice(8, 10)}/${date.slice(5, 7)}/${date.slice(0, 4)}` : ""
}

export function formatWeekdayDate(date: string): string {
  return `${WEEKDAY_ABBREVIATIONS[weekdayOf(dayNumber(date))]} ${formatDateFr(date)}`
}

export function monthAbbreviation(date: string): string {
  return MONTH_ABBREVIATIONS[Number(date.slice(5, 7)) - 1] ?? ""
}

/** A date typed in a cell: "15/03", "1.4.26", "15-03-2026" or an ISO date. */
export function parseDateEntry(text: string, defaultYear: number | string): string | null {
  const entry = text.trim()
  if (isIsoDate(entry)) return entry
  const parts = /^(\d{1,2})[/.-](\d{1,2})(?:[/.-](\d{4}|\d{2}))?$/.exec(entry)
  return parts && realDate(parts[1]!, parts[2]!, parts[3] ?? String(defaultYear))
}

/** The ISO date of typed digits when such a day exists; a year of two digits lies in the 2000s. */
export function realDate(day: string, month: string, year: string): string | null {
  const date = `${year.length === 2 ? `20${year}` : year}-${month.padStart(2, "0")}-${day.padStart(2, "0")}`
  return isIsoDate(date) ? date : null
}
