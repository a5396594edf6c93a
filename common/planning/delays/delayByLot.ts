import type { TaskLink } from "../planning.ts"

export interface DelayTask {
  id: string
  parentId: string | null
  lotId: string | null
  recapitulative: boolean
  critique: boolean
  fin: string
}

export interface LotDelayShare {
  lotId: string | null
  /** Working days that the lot's tasks add to the critical path. */
  jours: number
  /** Of the total, from 0 to 1. */
  part: number
  taches: { id: string; jours: number }[]
}

type OuvresEntre = (from: string, to: string) => number

/** Which lots delay the critical path against a baseline; a task doesn't answer for the delay of those before it. */
export function delayByLot(
  tasks: readonly DelayTask[],
  baselineEnds: ReadonlyMap<string, string>,
  liens: readonly TaskLink[],
  ouvresEntre: OuvresEntre,
): { total: number; parts: LotDelayShare[] } {
  const shifts = new Map<string, number>()
  for (const { id, fin } of tasks) {
    const planned = baselineEnds.get(id)
    if (planned) shifts.set(id, signedShift(planned, fin, ouvresEntre))
  }
  const inherited = inheritedShifts(tasks, shifts, liens)

  const parts = new Map<string | null, LotDelayShare>()
  let total = 0
  for (const { id, lotId, critique, recapitulative } of tasks) {
    const jours = (shifts.get(id) ?? 0) - (inherited.get(id) ?? 0)
    if (!critique || recapitulative || jours <= 0) continue
    const share = parts.get(lotId) ?? { lotId, jours: 0, part: 0, taches: [] }
    parts.set(lotId, share)
    share.jours += jours
    share.taches.push({ id, jours })
    total += jours
  }
  const byDays = (a: { jours: number }, b: { jours: number }) => b.jours - a.jours
  for (const share of parts.values()) {
    share.part = share.jours / total
    share.taches.sort(byDays)
  }
  return { total, parts: [...parts.values()].sort(byDays) }
}

/** The greatest shift among the tasks that precede each task, by its own links or by those of its summaries. */
function inheritedShifts(
  tasks: readonly DelayTask[],
  shifts: ReadonlyMap<string, number>,
  liens: readonly TaskLink[],
): Map<string, number> {
  const entering = new Map<string, number>()
  for (const { predecesseurId, successeurId } of liens) {
    entering.set(successeurId, Math.max(shifts.get(predecesseurId) ?? 0, entering.get(successeurId) ?? 0))
  }
  const parents = new Map(tasks.map(({ id, parentId }) => [id, parentId]))
  return new Map(
    tasks.map(({ id }) => {
      let shift = 0
      for (let row: string | null | undefined = id; row; row = parents.get(row)) {
        shift = Math.max(shift, entering.get(row) ?? 0)
      }
      return [id, shift]
    }),
  )
}

/** Working days from the baseline date to the date; negative when it is earlier. */
function signedShift(planned: string, date: string, ouvresEntre: OuvresEntre): number {
  if (date === planned) return 0
  return date > planned ? ouvresEntre(planned, date) - 1 : 1 - ouvresEntre(date, planned)
}
