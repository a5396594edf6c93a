/*
 * Checks how typed durations and dates are read, how dates are shown, and what a new task starts
 * with.
 */
import { expect, it } from "vitest"
import { formatDateFr, formatWeekdayDate, parseDateEntry } from "./dateTexts.ts"
import { parseDuration } from "./durations.ts"
import { newTask } from "./planning.ts"

// A week counts 5 days and a month 20; halves round up, so 1,5 weeks is 7.5, then 8. The ceiling
// is 3000 days, which 151 months (3020) passes. "constructor" guards against finding a unit among
// an object's inherited properties.
it.each<[string, number | null]>([
  ["5", 5],
  [" 5j ", 5],
  ["5 J", 5],
  ["2 sem.", 10],
  ["1,5 sem", 8],
  ["2,5", 3],
  ["2 mois", 40],
  ["0", 0],
  ["3000", 3000],
  ["3001", null],
  ["151 mois", null],
  ["-1", null],
  ["3 h", null],
  ["3 constructor", null],
  ["", null],
])("the duration « %s » is %s", (text, days) => {
  expect(parseDuration(text)).toBe(days)
})

// The second argument supplies the year when none is typed.
it.each([
  ["15/03/26", "2026-03-15"],
  ["15/03", "2025-03-15"],
  ["1.4.2026", "2026-04-01"],
  ["2026-04-01", "2026-04-01"],
  ["31/02/26", null],
  ["1/2/026", null],
])("the date « %s » is %s", (text, date) => {
  expect(parseDateEntry(text, 2025)).toBe(date)
})

it("shows dates", () => {
  expect(formatWeekdayDate("2025-02-03")).toBe("lun. 03/02/2025")
  expect(formatDateFr(null)).toBe("")
})

it("gives each new task an id of its own", () => {
  // A duration of 0 is a real value and must not give way to the default of 5.
  const [first, second] = [newTask(), newTask({ duree: 0 })]
  expect(first.id).toMatch(/^t[0-9a-f]{21}$/)
  expect(first.id).not.toBe(second.id)
  expect([first.nom, first.duree, second.duree]).toEqual(["Nouvelle tâche", 5, 0])
})
