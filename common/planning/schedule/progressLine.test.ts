/*
 * Draws the progress line over tasks scheduled without links, on a scale of 10 per calendar day
 * from Monday 2025-03-03 and rows 20 high.
 */
import { expect, it } from "vitest"
import { dayNumber } from "../../calendar/isoDate.ts"
import type { PlanningTask } from "../planning.ts"
import { tasks } from "../testing/contents.ts"
import { progressLine } from "./progressLine.ts"
import { computeSchedule } from "./scheduler.ts"
import { WorkingCalendar } from "./workingCalendar.ts"

const calendar = new WorkingCalendar({ debutLe: "2025-03-03", chomes: [] })
const x = (date: string) => (dayNumber(date) - dayNumber("2025-03-03")) * 10

/**
 * A refused schedule throws, so that a broken fixture can't pass for a line without teeth.
 */
function lineAt(statusDate: string, fields: Record<string, Partial<PlanningTask>>) {
  const taches = tasks(fields)
  const schedule = computeSchedule(calendar, taches, [])
  if (!schedule.ok) throw new Error(schedule.erreur)
  const rows = taches.map((t) => ({ t, c: schedule.taches.get(t.id)! }))
  return progressLine(rows, statusDate, x, 10, 20, calendar.jour)
}

const from17 = { contrainte: "DEBUT_AU_PLUS_TOT_LE", contrainteLe: "2025-03-17" } as const
const rows = {
  A: { duree: 10, avancement: 30 },
  B: { duree: 10, avancement: 50 },
  C: { duree: 4, avancement: 20, ...from17 },
  D: { duree: 4, ...from17 },
  done: { duree: 2, avancement: 100 },
  finished: { duree: 2, finReelleLe: "2025-03-04" },
  M: { duree: 0 },
}

// On 03-07 the line stands at 50. A has done 3 of 10 days and reaches 30, so -2; B has done 5,
// which jumps the weekend to 70, so 2; C reaches 148, and 9.8 rounds to 10.
it.each([
  ["2025-03-07", [-2, 2, 10]],
  ["2025-03-10", [-5, -1, 7]],
])("counts the calendar days between each task and %s", (date, gaps) => {
  expect(lineAt(date, rows).dents.map(({ ecart }) => ecart)).toEqual(gaps)
})

// Row 1 reaches 2.5 days, x 25; its gap of -1.5 rounds up to -1.
it("bends to the progress of late tasks only", () => {
  const onTime = { duree: 10, avancement: 40 }
  expect(lineAt("2025-03-06", { onTime, late: { duree: 10, avancement: 25 } })).toEqual({
    points: "40,0 40,23 25,30 40,37 40,40",
    dents: [{ i: 1, x: 25, ecart: -1 }],
  })
  expect(lineAt("2025-03-06", {}).points).toBe("40,0 40,0")
})
