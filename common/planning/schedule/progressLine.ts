import type { PlanningTask } from "../planning.ts"
import type { ComputedTask } from "./computedTasks.ts"

export interface ScheduledRow {
  t: PlanningTask
  c: ComputedTask
}

/** A horizontal scale: the position where a day starts. */
export type DateScale = (date: string) => number

export interface ProgressLine {
  /** "x,y x,y …" */
  points: string
  /** `ecart` counts calendar days, negative when the task is behind. */
  dents: { i: number; x: number; ecart: number }[]
}

const TOOTH_MARGIN = 3

/** The point that a task's progress has reached: it advances over working days and jumps over the others. */
export function progressX(
  { c }: ScheduledRow,
  x: DateScale,
  dayWidth: number,
  jour: (index: number) => string,
): number {
  const done = (c.duree * c.avancement) / 100
  const whole = Math.floor(done)
  return whole >= c.duree ? x(c.fin) + dayWidth : x(jour(c.es + whole)) + (done - whole) * dayWidth
}

/** A vertical line at the end of the status day that bends to the progress of each task under way. */
export function progressLine(
  rows: readonly ScheduledRow[],
  statusDate: string,
  x: DateScale,
  dayWidth: number,
  rowHeight: number,
  jour: (index: number) => string,
): ProgressLine {
  const line = x(statusDate) + dayWidth
  const points = [`${line},0`]
  const dents: ProgressLine["dents"] = []
  rows.forEach((row, i) => {
    if (!isUnderWay(row, statusDate)) return
    const reached = progressX(row, x, dayWidth, jour)
    if (Math.abs(reached - line) < dayWidth / 2) return
    const top = i * rowHeight
    dents.push({ i, x: reached, ecart: Math.round((reached - line) / dayWidth) })
    points.push(
      `${line},${top + TOOTH_MARGIN}`,
      `${reached},${top + rowHeight / 2}`,
      `${line},${top + rowHeight - TOOTH_MARGIN}`,
    )
  })
  points.push(`${line},${rows.length * rowHeight}`)
  return { points: points.join(" "), dents }
}

function isUnderWay({ t, c }: ScheduledRow, statusDate: string): boolean {
  if (c.recapitulative || c.jalon || t.finReelleLe || c.avancement >= 100) return false
  return c.debut <= statusDate || c.avancement > 0
}
