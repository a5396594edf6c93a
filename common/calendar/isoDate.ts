/**
 * Calendar days as YYYY-MM-DD texts, and as whole numbers of days since 1970-01-01 for arithmetic that no time zone
 * can shift.
 */
const DAY_IN_MS = 86_400_000
const FIRST_DAY = Date.parse("0000-01-01") / DAY_IN_MS
const LAST_DAY = Date.parse("9999-12-31") / DAY_IN_MS

export function dayNumber(date: string): number {
  return Date.parse(date) / DAY_IN_MS
}

/** Held within the years 0000 to 9999, which four digits can write. */
export function isoDate(day: number): string {
  return new Date(Math.min(Math.max(day, FIRST_DAY), LAST_DAY) * DAY_IN_MS).toISOString().slice(0, 10)
}

/** True for a YYYY-MM-DD text that names a real day: 2025-02-29 does not. */
export function isIsoDate(value: unknown): value is string {
  if (typeof value !== "string" || !/^\d{4}-\d{2}-\d{2}$/.test(value)) return false
  // An engine may read 31 February as a day of March.
  return new Date(value).getUTCDate() === Number(value.slice(8))
}

export function addDays(date: string, days: number): string {
  return isoDate(dayNumber(date) + days)
}

/** 0 for Sunday to 6 for Saturday. */
export function weekdayOf(day: number): number {
  return (((day + 4) % 7) + 7) % 7
}

export function yearOf(day: number): number {
  return new Date(day * DAY_IN_MS).getUTCFullYear()
}

/** Whole days from the first date to the second; negative when the second is earlier. */
export function daysBetween(first: string, second: string): number {
  return dayNumber(second) - dayNumber(first)
}

/** The text when it is written as a date, whether or not the day exists; for what a date field holds. */
export function isoDateOrNull(text: unknown): string | null {
  return typeof text === "string" && /^\d{4}-\d{2}-\d{2}$/.test(text) ? text : null
}
