import { isIsoDate } from "../../calendar/isoDate.ts"
import type { PlanningTask } from "../planning.ts"
import type { WorkingCalendar } from "./workingCalendar.ts"

/** Where a leaf task lies, in working-day indexes: `es` included, `ef` excluded. */
export interface Placement {
  es: number
  ef: number
  /** The start comes from the end of something: without span, the task is dated on the working day before it. */
  finDeJour: boolean
}

/** A placement that the task's own dates took part in. */
export interface DatedPlacement extends Placement {
  /** The latest end that these dates allow. */
  auPlusTard: number
  conflit: string | null
  fini: boolean
}

export function hasOwnDates(tache: PlanningTask): boolean {
  return Boolean(
    (tache.contrainteLe && tache.contrainte !== "DPTOT") ||
    tache.debutReelLe ||
    tache.finReelleLe ||
    tache.echeanceLe,
  )
}

/**
 * Places a leaf task of so many days by its links, then its constraint, then what really happened. `asked` is the
 * start that its links ask for, -Infinity without any.
 */
export function placeByDates(
  tache: PlanningTask,
  days: number,
  asked: number,
  askedAtDayEnd: boolean,
  calendar: WorkingCalendar,
): DatedPlacement {
  const startOf = (date: string) => calendar.borne(date, "apres")
  const endOf = (date: string) => calendar.borne(date, "avant") + 1

  const { latestStart, latestEnd, conflit, ...planned } = constrain(
    tache,
    days,
    asked,
    askedAtDayEnd,
    startOf,
    endOf,
  )
  const actual = happened(tache, days, planned, startOf, endOf)
  const fini = isIsoDate(tache.finReelleLe)
  const deadline = isIsoDate(tache.echeanceLe) ? endOf(tache.echeanceLe) : Infinity
  return {
    ...actual,
    auPlusTard: Math.min(latestEnd, deadline, latestStart + actual.ef - actual.es),
    conflit: conflit ?? (!fini && actual.ef > deadline ? "Elle finit après son échéance." : null),
    fini,
  }
}

type IndexOf = (date: string) => number

function constrain(
  tache: PlanningTask,
  days: number,
  asked: number,
  askedAtDayEnd: boolean,
  startOf: IndexOf,
  endOf: IndexOf,
): Placement & { latestStart: number; latestEnd: number; conflit: string | null } {
  const free = {
    ...placed(Math.max(0, asked), days, asked >= 0 && askedAtDayEnd),
    latestStart: Infinity,
    latestEnd: Infinity,
    conflit: null,
  }
  if (tache.contrainte === "DPTOT" || !isIsoDate(tache.contrainteLe)) return free
  const start = startOf(tache.contrainteLe)
  const end = endOf(tache.contrainteLe)
  const startingThen = { ...free, ...placed(start, days, false) }
  const endingThen = { ...free, ...placed(end - days, days, days === 0) }
  const conflictWhen = (broken: boolean, text: string) => (broken ? text : null)

  switch (tache.contrainte) {
    case "DEBUT_AU_PLUS_TOT_LE":
      return start > free.es ? startingThen : free
    case "FIN_AU_PLUS_TOT_LE":
      return end > free.ef ? endingThen : free
    case "DOIT_COMMENCER_LE": {
      const conflit = conflictWhen(asked > start, "Les liens la feraient commencer après la date imposée.")
      return { ...startingThen, latestStart: start, conflit }
    }
    case "DOIT_FINIR_LE": {
      const conflit = conflictWhen(asked > end - days, "Les liens la feraient finir après la date imposée.")
      return { ...endingThen, latestEnd: end, conflit }
    }
    case "DEBUT_AU_PLUS_TARD_LE": {
      const conflit = conflictWhen(free.es > start, "Elle commence après sa date de début au plus tard.")
      return { ...free, latestStart: start, conflit }
    }
    case "FIN_AU_PLUS_TARD_LE": {
      const conflit = conflictWhen(free.ef > end, "Elle finit après sa date de fin au plus tard.")
      return { ...free, latestEnd: end, conflit }
    }
  }
}

/** Actual dates override the plan. */
function happened(
  tache: PlanningTask,
  days: number,
  planned: Placement,
  startOf: IndexOf,
  endOf: IndexOf,
): Placement {
  const started = isIsoDate(tache.debutReelLe) ? placed(startOf(tache.debutReelLe), days, false) : null
  if (!isIsoDate(tache.finReelleLe)) return started ?? planned
  const end = endOf(tache.finReelleLe)
  // A milestone, or a task whose start nobody noted, keeps its duration and ends on that day.
  if (!started || days === 0) return placed(end - days, days, days === 0)
  return { ...started, ef: Math.max(started.es, end) }
}

function placed(es: number, days: number, finDeJour: boolean): Placement {
  return { es, ef: es + days, finDeJour }
}
