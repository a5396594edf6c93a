import { addDays, dayNumber, weekdayOf } from "../../calendar/isoDate.ts"
import { newTask, type PlanningContent, type PlanningEditResult } from "../planning.ts"
import { insertTask } from "./rowEdits.ts"

const MOST_DATES = 520

/** Every date of one weekday (0 Sunday to 6 Saturday) within a period, each so many weeks after the one before. */
export function weeklyDates(start: string, end: string, weekday: number, weeks: number): string[] {
  const dates: string[] = []
  const step = 7 * Math.max(1, weeks)
  let date = addDays(start, (weekday - weekdayOf(dayNumber(start)) + 7) % 7)
  for (; date <= end && dates.length < MOST_DATES; date = addDays(date, step)) dates.push(date)
  return dates
}

export interface PeriodicRequest {
  nom: string
  /** Of each occurrence, in working days. */
  duree: number
  dates: readonly string[]
  /** Snaps a date to a working day. */
  ouvre: (date: string) => string
}

/** A summary row holding one dated task per occurrence; dates that fall on the same working day make one. */
export function periodicOccurrences(
  content: PlanningContent,
  apres: string | null,
  { nom, duree, dates, ouvre }: PeriodicRequest,
): PlanningEditResult {
  if (dates.length === 0) return { ok: false, erreur: "Aucune date dans cette période." }
  const { contenu, selection } = insertTask(content, apres, { nom, duree: 0 })
  const occurrences = [...new Set(dates.map(ouvre))].map((date, rang) =>
    newTask({
      parentId: selection[0],
      rang,
      nom: `${nom} ${rang + 1}`,
      duree,
      contrainte: "DOIT_COMMENCER_LE",
      contrainteLe: date,
    }),
  )
  return { ok: true, contenu: { ...contenu, taches: [...contenu.taches, ...occurrences] }, selection }
}
