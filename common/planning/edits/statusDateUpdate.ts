/*
 * Brings tasks up to a status date in two optional steps: progress as planned, then moving what is
 * left. It looks only at tasks that have computed dates, aren't summaries, have no real finish and
 * start by the status date. The second step works on the result of the first, so a task just
 * marked as finished isn't rescheduled. When no field of any task differs in the end, the edit
 * fails with a message instead of returning an equal content.
 */
import { isIsoDate } from "../../calendar/isoDate.ts"
import { plannedDays } from "../durations.ts"
import type { PlanningContent, PlanningEditResult, PlanningTask } from "../planning.ts"
import type { ComputedTask } from "../schedule/computedTasks.ts"
import type { WorkingCalendar } from "../schedule/workingCalendar.ts"

export interface StatusDateOptions {
  /** What should be done by the status date is done. */
  commePrevu: boolean
  /** Work that is left goes after the status date. */
  replanifier: boolean
}

type CalendarQueries = Pick<WorkingCalendar, "borne" | "jour" | "ouvresEntre">

export function updateAtStatusDate(
  content: PlanningContent,
  computed: ReadonlyMap<string, ComputedTask>,
  calendar: CalendarQueries,
  statusDate: string,
  { commePrevu, replanifier }: StatusDateOptions,
): PlanningEditResult {
  const nextDay = calendar.jour(calendar.borne(statusDate, "avant") + 1)
  let changed = false
  const taches = content.taches.map((tache) => {
    const dates = computed.get(tache.id)
    // ISO dates sort as text in the order of time, so plain comparison is enough.
    if (!dates || dates.recapitulative || isIsoDate(tache.finReelleLe) || dates.debut > statusDate)
      return tache
    const advanced = commePrevu ? advanceAsPlanned(tache, dates, calendar, statusDate) : tache
    const updated = replanifier ? reschedule(advanced, calendar, statusDate, nextDay) : advanced
    if (sameFields(tache, updated)) return tache
    changed = true
    return updated
  })
  return changed
    ? { ok: true, contenu: { ...content, taches } }
    : { ok: false, erreur: "Rien à mettre à jour à cette date : le planning la décrit déjà." }
}

function advanceAsPlanned(
  tache: PlanningTask,
  dates: ComputedTask,
  calendar: CalendarQueries,
  statusDate: string,
): PlanningTask {
  // A real start that is already known wins over the computed one.
  const debutReelLe = tache.debutReelLe ?? dates.debut
  if (dates.jalon || dates.fin <= statusDate) {
    return { ...tache, avancement: 100, debutReelLe, finReelleLe: dates.fin }
  }
  const expected = expectedProgress(calendar.ouvresEntre(dates.debut, statusDate), dates.duree)
  // Progress entered ahead of the plan is kept: 60 stays 60 when 40 is expected.
  return { ...tache, avancement: Math.max(tache.avancement, expected), debutReelLe }
}

/** Percent of a task under way that should be done; it stays below 100 until the task ends. */
function expectedProgress(elapsed: number, days: number): number {
  // 299 days of 300 round to 100 and are held at 99. The divisor is at least 1, so a duration of
  // zero can't divide by zero.
  return Math.min(99, Math.round((100 * elapsed) / Math.max(1, days)))
}

function reschedule(
  tache: PlanningTask,
  calendar: CalendarQueries,
  statusDate: string,
  nextDay: string,
): PlanningTask {
  const days = plannedDays(tache.duree)
  if (isIsoDate(tache.finReelleLe)) return tache
  if (!tache.debutReelLe) {
    // Without a real start, only a task at 0 % is pushed to the next day; one with some progress
    // is left as it is.
    return tache.avancement === 0
      ? { ...tache, contrainte: "DEBUT_AU_PLUS_TOT_LE", contrainteLe: nextDay }
      : tache
  }
  if (days === 0) return tache
  const elapsed = calendar.ouvresEntre(tache.debutReelLe, statusDate)
  // Whole percents can't tell a third from 33 %: a task on time keeps its duration.
  if (elapsed < days && tache.avancement >= expectedProgress(elapsed, days)) return tache
  // For 10 days at 40 % after 6 elapsed, 6 are left, so the duration becomes 12. It only ever
  // grows here.
  const left = Math.ceil((days * (100 - tache.avancement)) / 100)
  return elapsed + left > days ? { ...tache, duree: elapsed + left } : tache
}

function sameFields(a: PlanningTask, b: PlanningTask): boolean {
  // Reading the keys of `b` is enough, as updates are spread from the task and so hold all its
  // keys.
  return a === b || (Object.keys(b) as (keyof PlanningTask)[]).every((key) => a[key] === b[key])
}
