/*
 * Checks the holidays, working days and day arithmetic against known dates. Easter 2025 is 20
 * April, so adding 1, 39 and 50 days gives 04-21, 05-29 and 06-09.
 */
import { expect, it } from "vitest"
import { easterSunday, isFrenchWorkingDay, publicHolidays } from "./frenchWorkingDays.ts"
import { addDays, isIsoDate } from "./isoDate.ts"

it("knows the holidays that move with Easter", () => {
  expect([2024, 2025, 2026].map(easterSunday)).toEqual(["2024-03-31", "2025-04-20", "2026-04-05"])
  expect(publicHolidays(2025).map((date) => date.slice(5))).toEqual(
    "01-01 04-21 05-01 05-08 05-29 06-09 07-14 08-15 11-01 11-11 12-25".split(" "),
  )
})

// Dates before 1970 have negative day numbers: 1969-12-28 is -4, which must still come out as
// weekday 0, a Sunday.
it.each([
  ["2025-05-28", true],
  ["2025-05-29", false],
  ["2025-05-31", false],
  ["1969-12-26", true],
  ["1969-12-28", false],
])("%s worked: %s", (date, expected) => {
  expect(isFrenchWorkingDay(date)).toBe(expected)
})

it.each([
  ["2024-02-29", true],
  ["2025-02-29", false],
  ["2025-02-31", false],
  ["2025-13-01", false],
  ["2025-2-3", false],
  ["2025-02-03T08:00", false],
  [null, false],
])("%s is a date: %s", (value, expected) => {
  expect(isIsoDate(value)).toBe(expected)
})

it("adds days across months, summer time and the first years", () => {
  expect(addDays("2025-03-29", 3)).toBe("2025-04-01")
  expect(addDays("2024-03-01", -1)).toBe("2024-02-29")
  // Years below 100 must stay as written, where `Date.UTC` would move them to the 1900s.
  expect(addDays("0099-12-31", 1)).toBe("0100-01-01")
})
