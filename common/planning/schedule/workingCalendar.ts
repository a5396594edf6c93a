import { isFrenchWorkingDayNumber } from "../../calendar/frenchWorkingDays.ts"
import { addDays, dayNumber, isIsoDate, isoDate, weekdayOf } from "../../calendar/isoDate.ts"
import type { CalendarFields, NonWorkingPeriod } from "../planning.ts"

const DAYS_BEFORE = 3653
const DAYS_AFTER = 40 * 365

/**
 * Numbers the working days of a planning: 0 is the first one on or after its first day. Days are listed as far as the
 * questions reach, so keep one calendar for as long as `debutLe` and `chomes` stay the same. The operations may be
 * handed over alone (`calendar.jour`).
 */
export class WorkingCalendar implements CalendarFields {
  readonly debutLe: string
  readonly chomes: NonWorkingPeriod[]
  readonly #closed: readonly DayRange[]
  readonly #first: number
  readonly #last: number
  /** The working days found so far, in order. */
  readonly #days: number[] = []
  readonly #texts: string[] = []
  #next: number
  /** Where index 0 stands in the list. */
  readonly #origin: number

  constructor({ debutLe, chomes }: CalendarFields) {
    this.debutLe = debutLe
    this.chomes = chomes
    this.#closed = closedRanges(chomes)
    const start = dayNumber(debutLe)
    this.#first = start - DAYS_BEFORE
    this.#last = start + DAYS_AFTER
    this.#next = this.#first
    this.#extendTo(start)
    this.#origin = this.#positionOf(start)
  }

  readonly estOuvre = (date: string): boolean => this.#isWorking(dayNumber(date))

  /** Index of the first working day on or after the date, or of the last one on or before it. */
  readonly borne = (date: string, mode: "apres" | "avant"): number => {
    const day = dayNumber(date)
    if (day < this.#first) return -this.#origin
    this.#extendTo(day)
    const found = this.#positionOf(day)
    const position = mode === "apres" || this.#days[found] === day ? found : found - 1
    return Math.max(0, Math.min(position, this.#days.length - 1)) - this.#origin
  }

  /** The working day at an index; the nearest listed one beyond the calendar's ends. */
  readonly jour = (index: number): string => {
    const wanted = Math.max(0, this.#origin + index)
    while (this.#days.length <= wanted && this.#next <= this.#last) this.#examineNext()
    const position = Math.min(wanted, this.#days.length - 1)
    const day = this.#days[position]
    return day === undefined ? this.debutLe : (this.#texts[position] ??= isoDate(day))
  }

  /** Working days from one date to another, both included. */
  readonly ouvresEntre = (from: string, to: string): number => {
    if (to < from) return 0
    const end = dayNumber(to)
    this.#extendTo(end)
    return this.#positionOf(end + 1) - this.#positionOf(dayNumber(from))
  }

  /** Lists every working day up to this one and, within the bounds, one on or after it. */
  #extendTo(day: number): void {
    while ((this.#next <= day || !(this.#days.at(-1)! >= day)) && this.#next <= this.#last)
      this.#examineNext()
  }

  #examineNext(): void {
    const day = this.#next++
    if (this.#isWorking(day)) this.#days.push(day)
  }

  #isWorking(day: number): boolean {
    return isFrenchWorkingDayNumber(day) && !this.#closed.some(({ from, to }) => from <= day && day <= to)
  }

  /** First position whose day is this one or a later one. */
  #positionOf(day: number): number {
    let low = 0
    let high = this.#days.length
    while (low < high) {
      const middle = (low + high) >>> 1
      if (this.#days[middle]! < day) low = middle + 1
      else high = middle
    }
    return low
  }
}

interface DayRange {
  from: number
  to: number
}

/** Periods with an unreadable date or an end before their start don't count. */
function closedRanges(periods: readonly NonWorkingPeriod[]): DayRange[] {
  return periods
    .filter(({ du, au }) => isIsoDate(du) && isIsoDate(au) && du <= au)
    .map(({ du, au }) => ({ from: dayNumber(du), to: dayNumber(au) }))
}

/** The three weeks in August when French building sites close, from the Monday of the week of the 7th. */
export function btpSummerHolidays(year: number): NonWorkingPeriod {
  const seventh = dayNumber(`${year}-08-07`)
  const monday = isoDate(seventh - ((weekdayOf(seventh) + 6) % 7))
  return { du: monday, au: addDays(monday, 18), libelle: `Congés d’été du BTP ${year}` }
}
