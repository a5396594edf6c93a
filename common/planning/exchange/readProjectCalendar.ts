import { isFrenchWorkingDayNumber } from "../../calendar/frenchWorkingDays.ts"
import { dayNumber, isIsoDate, isoDate } from "../../calendar/isoDate.ts"
import type { NonWorkingPeriod } from "../planning.ts"
import { EXCEPTION_OTHER_REPETITIONS, EXCEPTION_YEARLY_DATE } from "./projectXmlCodes.ts"
import type { XmlFields } from "./xmlFields.ts"

type Period = Required<NonWorkingPeriod>

/** The non-working periods of a project's calendar, and the names of those repeated in a way that isn't read. */
export function readProjectCalendar(project: XmlFields): { chomes: Period[]; nonRepris: string[] } {
  const calendars = project.one("Calendars").all("Calendar")
  const own = project.one("CalendarUID").texte
  const chosen =
    calendars.find((calendar) => own !== "" && calendar.one("UID").texte === own) ??
    calendars.find((calendar) => calendar.one("IsBaseCalendar").estVrai) ??
    calendars[0]
  if (!chosen) return { chomes: [], nonRepris: [] }

  const exceptions = chosen.one("Exceptions").all("Exception")
  // Older files keep their exceptions among the days of the week, as day 0.
  const older = chosen
    .one("WeekDays")
    .all("WeekDay")
    .filter((day) => day.one("DayType").texte === "0")
  const closures = (exceptions.length > 0 ? exceptions : older).filter(
    (exception) => !exception.one("DayWorking").estVrai,
  )
  const isRead = (exception: XmlFields) =>
    !EXCEPTION_OTHER_REPETITIONS.includes(Number(exception.one("Type").texte))
  return {
    chomes: joined(closures.filter(isRead).flatMap(closedPeriods)),
    nonRepris: closures.filter((exception) => !isRead(exception)).map(labelOf),
  }
}

/** A date at the start of an element's text. */
export function dateOf({ texte }: XmlFields): string | null {
  const date = texte.slice(0, 10)
  return isIsoDate(date) ? date : null
}

function labelOf(exception: XmlFields): string {
  return exception.one("Name").texte || "Période chômée"
}

function closedPeriods(exception: XmlFields): Period[] {
  const from = dateOf(exception.one("TimePeriod").one("FromDate"))
  const to = dateOf(exception.one("TimePeriod").one("ToDate"))
  if (!from || !to) return []
  const ranges =
    Number(exception.one("Type").texte) === EXCEPTION_YEARLY_DATE
      ? sameDateEachYear(exception, from, to)
      : [[from, to] as const]
  return ranges.flatMap(([first, last]) => workingDaysBetween(first, last, labelOf(exception)))
}

function sameDateEachYear(exception: XmlFields, from: string, to: string): (readonly [string, string])[] {
  const month = exception.one("Month").texte
  const day = exception.one("MonthDay").texte
  // The file counts months from 0.
  const monthAndDay =
    month && day ? `${String(Number(month) + 1).padStart(2, "0")}-${day.padStart(2, "0")}` : from.slice(5)
  const years = Number(to.slice(0, 4)) - Number(from.slice(0, 4)) + 1
  return Array.from({ length: Math.max(0, years) }, (_, year) => {
    const date = `${String(Number(from.slice(0, 4)) + year).padStart(4, "0")}-${monthAndDay}`
    return [date, date] as const
  }).filter(([date]) => isIsoDate(date) && from <= date && date <= to)
}

/** The period from the first to the last working day of a range; none when it only holds weekends and holidays. */
function workingDaysBetween(from: string, to: string, libelle: string): Period[] {
  let first = dayNumber(from)
  let last = dayNumber(to)
  while (first <= last && !isFrenchWorkingDayNumber(first)) first++
  while (first <= last && !isFrenchWorkingDayNumber(last)) last--
  return first <= last ? [{ du: isoDate(first), au: isoDate(last), libelle }] : []
}

/** Periods that overlap, or that no working day separates, become one under the name of the earlier. */
function joined(periods: Period[]): Period[] {
  const result: Period[] = []
  for (const period of periods.sort((a, b) => (a.du < b.du ? -1 : a.du > b.du ? 1 : 0))) {
    const before = result.at(-1)
    if (before && period.du <= nextWorkingDay(before.au)) {
      if (period.au > before.au) before.au = period.au
    } else {
      result.push(period)
    }
  }
  return result
}

function nextWorkingDay(date: string): string {
  let day = dayNumber(date) + 1
  while (!isFrenchWorkingDayNumber(day)) day++
  return isoDate(day)
}
