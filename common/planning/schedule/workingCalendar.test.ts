/*
 * Pins how a calendar numbers working days around its start, counts them between dates, and
 * behaves at the ends of its list. The first calendar serves three tests and extends its list of
 * days as they ask, so answers must not depend on which question came first. The closure tests
 * build calendars of their own, and the last one checks the summer closure without any calendar.
 */
import { expect, it } from "vitest"
import { btpSummerHolidays, WorkingCalendar } from "./workingCalendar.ts"

/**
 * 1 March 2025 is a Saturday, so index 0 falls on Monday the 3rd. The period ends before it starts
 * and is dropped; the count of 5 for 4 to 8 August below relies on that.
 */
const calendar = new WorkingCalendar({
  debutLe: "2025-03-01",
  chomes: [{ du: "2025-08-22", au: "2025-08-04" }],
})

it("numbers working days from the first one", () => {
  expect([0, -1, 4, 5].map(calendar.jour)).toEqual(["2025-03-03", "2025-02-28", "2025-03-07", "2025-03-10"])
  expect(calendar.jour(calendar.borne("2025-05-01", "apres"))).toBe("2025-05-02")
  expect(calendar.jour(calendar.borne("2025-05-01", "avant"))).toBe("2025-04-30")
  // 7 May is worked and 8 May is a public holiday, so one step further lands on the 9th.
  expect(calendar.jour(calendar.borne("2025-05-07", "avant") + 1)).toBe("2025-05-09")
  expect(calendar.borne("2025-03-05", "avant")).toBe(2)
})

it("counts working days between two dates", () => {
  // May 2025 has 22 weekdays; the holidays on the 1st, 8th and 29th leave 19.
  expect(calendar.ouvresEntre("2025-05-01", "2025-05-31")).toBe(19)
  expect(calendar.ouvresEntre("2025-08-04", "2025-08-08")).toBe(5)
  expect(calendar.ouvresEntre("2025-03-03", "2025-03-03")).toBe(1)
  expect(calendar.ouvresEntre("2025-03-02", "2025-03-02")).toBe(0)
  expect(calendar.ouvresEntre("2025-03-04", "2025-03-03")).toBe(0)
})

it("holds at its ends", () => {
  // The list stops 14,600 days after the start, ten short of forty years, hence 19 February 2065.
  // A later date finds no position, and both modes settle on the last listed day.
  const last = calendar.borne("2100-01-01", "apres")
  expect(calendar.borne("2100-01-01", "avant")).toBe(last)
  expect(calendar.jour(last)).toBe("2065-02-19")
  expect(calendar.jour(1e9)).toBe("2065-02-19")
  // The list begins 3,653 days before the start, on Sunday 1 March 2015, so its first working day
  // is the 2nd.
  expect(calendar.jour(calendar.borne("2000-01-01", "apres"))).toBe("2015-03-02")
  expect(calendar.jour(-1e9)).toBe("2015-03-02")
})

it("closes its periods, even all of its days", () => {
  const closed = new WorkingCalendar({
    debutLe: "2025-08-01",
    chomes: [{ du: "2025-08-04", au: "2025-08-22" }],
  })
  expect([0, 1].map(closed.jour)).toEqual(["2025-08-01", "2025-08-25"])
  expect(closed.estOuvre("2025-08-22")).toBe(false)

  // With no day listed at all, `jour` falls back to `debutLe`, and `borne` clamps to 0 instead of
  // returning -1.
  const never = new WorkingCalendar({
    debutLe: "2025-08-01",
    chomes: [{ du: "0001-01-01", au: "9999-12-31" }],
  })
  expect([
    never.jour(3),
    never.borne("2025-09-01", "avant"),
    never.ouvresEntre("2025-01-01", "2026-01-01"),
  ]).toEqual(["2025-08-01", 0, 0])
})

// 7 August 2027 is a Saturday: its week's Monday is the 2nd, and 18 days later is Friday the 20th.
it.each([
  [2025, "2025-08-04", "2025-08-22"],
  [2026, "2026-08-03", "2026-08-21"],
  [2027, "2027-08-02", "2027-08-20"],
])("the building sites of %i close from %s to %s", (year, du, au) => {
  expect(btpSummerHolidays(year)).toEqual({ du, au, libelle: `Congés d’été du BTP ${year}` })
})
