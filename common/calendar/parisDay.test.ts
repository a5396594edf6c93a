/*
 * Checks both sides of midnight in Paris, one hour ahead of UTC in winter, two in summer.
 */
import { expect, test } from "vitest"
import { parisDay } from "./parisDay.ts"

test.each([
  ["2026-01-01T22:59:59Z", "2026-01-01"],
  ["2026-01-01T23:00:00Z", "2026-01-02"],
  ["2026-07-14T21:59:59Z", "2026-07-14"],
  ["2026-07-14T22:00:00Z", "2026-07-15"],
])("%s is %s in Paris", (moment, day) => {
  expect(parisDay(new Date(moment))).toBe(day)
})
