/*
 * Chains the steps that turn tasks and links into dates. The outline feeds the link network, the
 * network gives an order, and both passes over the network use that order. The first step that
 * fails returns its fault and stops the rest.
 */
import { isIsoDate } from "../../calendar/isoDate.ts"
import type { CalendarFields, PlanningTask, TaskLink } from "../planning.ts"
import { datedTasks, type ScheduleResult } from "./computedTasks.ts"
import { earliestPlacements, latestStarts } from "./criticalPath.ts"
import { linkNetwork, repeatedIdFault, scheduleOrder } from "./linkNetwork.ts"
import { outlinePositions } from "./outline.ts"
import { WorkingCalendar } from "./workingCalendar.ts"

/**
 * Dates every task, or tells the first rule that the content breaks. Give a `WorkingCalendar` in place of the header to
 * spare building one at each call.
 */
export function computeSchedule(
  header: CalendarFields | WorkingCalendar,
  taches: readonly PlanningTask[],
  liens: readonly TaskLink[],
): ScheduleResult {
  const outline = outlinePositions(taches)
  const repeated = repeatedIdFault(outline, taches)
  if (repeated) return repeated
  // Stands before the calendar is built, and reads the same field from either form of header.
  if (!isIsoDate(header.debutLe)) {
    return { ok: false, erreur: "La date de début du planning est invalide." }
  }
  const network = linkNetwork(outline, taches, liens)
  if (!network.ok) return network
  const order = scheduleOrder(network.reseau)
  if (!order.ok) return order

  const calendar = header instanceof WorkingCalendar ? header : new WorkingCalendar(header)
  const placements = earliestPlacements(network.reseau, order.ordre, calendar)
  // Needs the placements of the pass before, so these two calls can't be swapped.
  const lateStarts = latestStarts(network.reseau, order.ordre, placements)
  return datedTasks(outline, placements, lateStarts, calendar)
}
