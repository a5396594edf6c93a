import { isIsoDate } from "../../calendar/isoDate.ts"
import type { CalendarFields, PlanningContent, PlanningSpan, PlanningTask } from "../planning.ts"
import { computeSchedule } from "./scheduler.ts"
import { WorkingCalendar } from "./workingCalendar.ts"

/** The tasks as they are scheduled: those that follow another planning take its first and last dates. */
export function applySubPlanningDates(
  header: CalendarFields | WorkingCalendar,
  taches: PlanningTask[],
  plannings: ReadonlyMap<string, PlanningSpan>,
): PlanningTask[] {
  if (!taches.some((tache) => tache.sousPlanningId)) return taches
  const calendar = header instanceof WorkingCalendar ? header : new WorkingCalendar(header)
  return taches.map((tache) => {
    const span = tache.sousPlanningId ? plannings.get(tache.sousPlanningId) : undefined
    if (!span?.debut || !span.fin) return tache
    return {
      ...tache,
      contrainte: "DOIT_COMMENCER_LE",
      contrainteLe: span.debut,
      duree: calendar.ouvresEntre(span.debut, span.fin),
    }
  })
}

/**
 * First and last dates of a planning of a project, the plannings that it follows computed first; empty when it doesn't
 * compute. Plannings that follow each other in a circle stop at the first one met again, whose task keeps its own dates.
 */
export function planningSpan(
  id: string,
  plannings: ReadonlyMap<string, CalendarFields & PlanningContent>,
): PlanningSpan {
  const spans = new Map<string, PlanningSpan>()
  const spanOf = (planningId: string): PlanningSpan => {
    const planning = plannings.get(planningId)
    const known = spans.get(planningId)
    if (known || !planning) return known ?? {}
    spans.set(planningId, {})
    for (const { sousPlanningId } of planning.taches) if (sousPlanningId) spanOf(sousPlanningId)

    if (!isIsoDate(planning.debutLe)) return {}
    const calendar = new WorkingCalendar(planning)
    const taches = applySubPlanningDates(calendar, planning.taches, spans)
    const schedule = computeSchedule(calendar, taches, planning.liens)
    const span = schedule.ok ? { debut: schedule.debut, fin: schedule.fin } : {}
    spans.set(planningId, span)
    return span
  }
  return spanOf(id)
}
