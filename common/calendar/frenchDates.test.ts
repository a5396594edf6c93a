/*
 * Checks the French writing of dates and months, the arithmetic on days, and today's date on the
 * device. The expected values show that dates are cut from their text: 23:30 UTC on 7 March stays
 * the 7th, though Paris is already on the 8th.
 */
import { expect, test } from "vitest"
import { formatShortDate } from "./formatShortDate.ts"
import { daysBetween, isoDateOrNull } from "./isoDate.ts"
import { formatMonth, formatMonthShort, monthPhrase, previousMonth } from "./months.ts"
import { currentMonth, todayIso } from "./today.ts"

test.each([
  [formatShortDate("2025-03-07"), "07/03/25"],
  [formatShortDate("2025-03-07T23:30:00Z"), "07/03/25"],
  [formatShortDate(""), "—"],
  [formatShortDate(null), "—"],
  [formatMonth("2025-03"), "mars 2025"],
  [formatMonth(undefined), "—"],
  [formatMonthShort("2025-02"), "févr."],
  [monthPhrase("2025-04"), "d’avril 2025"],
  [monthPhrase("2025-05"), "de mai 2025"],
  [monthPhrase("2025-08", true), "d’août"],
  [monthPhrase(null, true), "de —"],
  [previousMonth("2025-01"), "2024-12"],
  [previousMonth("2025-10"), "2025-09"],
  [isoDateOrNull("2025-02-30"), "2025-02-30"],
  [isoDateOrNull("2025-2-3"), null],
  [isoDateOrNull("2025-02-03T10:00"), null],
  [isoDateOrNull(undefined), null],
])("gives %s", (given, expected) => {
  expect(given).toBe(expected)
})

test("counts whole days across the change of hour", () => {
  // Clocks change in France on 30 March 2025; days counted in UTC still make exactly 30.
  expect(daysBetween("2025-03-01", "2025-03-31")).toBe(30)
  expect(daysBetween("2025-03-31", "2025-03-01")).toBe(-30)
})

test("today is the device's own day, not that of Greenwich", () => {
  // Two minutes apart across local midnight: away from Greenwich time, both fall on one UTC day,
  // so reading the UTC date would fail here.
  const lateInTheEvening = new Date(2025, 0, 31, 23, 59)
  const earlyInTheMorning = new Date(2025, 1, 1, 0, 1)
  expect([todayIso(lateInTheEvening), todayIso(earlyInTheMorning)]).toEqual(["2025-01-31", "2025-02-01"])
  expect(currentMonth(lateInTheEvening)).toBe("2025-01")
})
