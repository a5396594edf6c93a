import { dayNumber, isoDate, weekdayOf, yearOf } from "./isoDate.ts"

/** Easter Sunday by the anonymous Gregorian algorithm (Meeus, Jones and Butcher). */
export function easterSunday(year: number): string {
  const a = year % 19
  const b = Math.floor(year / 100)
  const c = year % 100
  const d = Math.floor(b / 4)
  const e = b % 4
  const g = Math.floor((8 * b + 13) / 25)
  const h = (19 * a + b - d - g + 15) % 30
  const i = Math.floor(c / 4)
  const k = c % 4
  const l = (32 + 2 * e + 2 * i - h - k) % 7
  const m = Math.floor((a + 11 * h + 19 * l) / 433)
  const month = Math.floor((h + l - 7 * m + 90) / 25)
  const day = (h + l - 7 * m + 33 * month + 19) % 32
  return dateOf(year, `${String(month).padStart(2, "0")}-${String(day).padStart(2, "0")}`)
}

/** The eleven public holidays of metropolitan France, as ISO dates in order. */
export function publicHolidays(year: number): string[] {
  return [...holidayNumbers(year)].map(isoDate).sort()
}

/** Monday to Friday, public holidays excepted. */
export function isFrenchWorkingDay(date: string): boolean {
  return isFrenchWorkingDayNumber(dayNumber(date))
}

/** The same for a day given by its number (isoDate.ts). */
export function isFrenchWorkingDayNumber(day: number): boolean {
  const weekday = weekdayOf(day)
  return weekday !== 0 && weekday !== 6 && !holidayNumbers(yearOf(day)).has(day)
}

const FIXED_HOLIDAYS = ["01-01", "05-01", "05-08", "07-14", "08-15", "11-01", "11-11", "12-25"]
const EASTER_MONDAY = 1
const ASCENSION = 39
const WHIT_MONDAY = 50
const holidaysByYear = new Map<number, ReadonlySet<number>>()

function holidayNumbers(year: number): ReadonlySet<number> {
  let holidays = holidaysByYear.get(year)
  if (!holidays) {
    const easter = dayNumber(easterSunday(year))
    holidays = new Set([
      ...FIXED_HOLIDAYS.map((day) => dayNumber(dateOf(year, day))),
      ...[EASTER_MONDAY, ASCENSION, WHIT_MONDAY].map((days) => easter + days),
    ])
    holidaysByYear.set(year, holidays)
  }
  return holidays
}

function dateOf(year: number, monthAndDay: string): string {
  return `${String(year).padStart(4, "0")}-${monthAndDay}`
}
