/*
 * Runs the scheduler on an edited content and passes the edit on if it succeeds, or returns the
 * scheduler's own failure so that its message reaches the caller.
 */
import type { CalendarFields, PlanningContent, PlanningEditResult } from "../planning.ts"
import { computeSchedule } from "../schedule/scheduler.ts"
import type { WorkingCalendar } from "../schedule/workingCalendar.ts"

/** An edit is taken only when the planning still computes. */
export function checkEdit(
  header: CalendarFields | WorkingCalendar,
  contenu: PlanningContent,
  selection?: string[],
): PlanningEditResult {
  const schedule = computeSchedule(header, contenu.taches, contenu.liens)
  return schedule.ok ? { ok: true, contenu, selection } : schedule
}
