/*
 * Compares the dates asked for with the computed ones and words each difference as a sentence. A
 * request yields at most one sentence, and none when its task has no computed counterpart or when
 * the date holds without conflict. The task's own conflict is the preferred reason; a general one
 * is worded only without it.
 */
import { formatDateFr } from "./dateTexts.ts"
import type { ComputedTask } from "./schedule/computedTasks.ts"
import { quoted } from "./wording.ts"

/** A date that a paste or a dictated sentence asked for a task, to be compared with the schedule. */
export interface RequestedDate {
  id: string
  nom: string
  jour: string
  /** Absent: the start. */
  borne?: "debut" | "fin"
  imposee?: boolean
}

/** Explains every requested date that the schedule didn't keep. */
export function requestedDateDeviations(
  requested: readonly RequestedDate[],
  computedOf: (id: string) => ComputedTask | undefined,
  firstDay: string,
): string[] {
  return requested.flatMap((request) => {
    const computed = computedOf(request.id)
    if (!computed) return []
    const isFinish = request.borne === "fin"
    const date = isFinish ? computed.fin : computed.debut
    // The sentences below add their own full stop.
    const conflict = computed.conflit?.replace(/\.+$/, "")
    if (date !== request.jour) {
      const verb = isFinish ? "finit" : "commence"
      const asked = `${formatDateFr(request.jour)} ${isFinish ? "collé" : "demandé"}`
      const reason = conflict ?? unexplained(request, firstDay)
      return [`${quoted(request.nom)} ${verb} le ${formatDateFr(date)}, pas le ${asked} : ${reason}.`]
    }
    // The date was kept, but at the cost of a conflict worth telling.
    if (!conflict) return []
    const verb = isFinish ? "finit" : "est posée"
    return [`${quoted(request.nom)} ${verb} au ${formatDateFr(date)} demandé, mais : ${conflict}.`]
  })
}

function unexplained({ borne, imposee, jour }: RequestedDate, firstDay: string): string {
  if (borne === "fin") return "le calendrier ou les liens la déplacent"
  // YYYY-MM-DD texts compare in date order.
  return !imposee && jour < firstDay
    ? `le planning démarre le ${formatDateFr(firstDay)} ; dites « commence le » pour imposer la date`
    : "les liens ou le calendrier la déplacent"
}
