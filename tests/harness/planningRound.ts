/*
 * Computes the dates of a made-up planning, writes it as project XML, reads that back and returns
 * both results as one JSON text. The inputs are fixed and no clock or random value is among them,
 * so texts from two platforms can be compared directly.
 */
import { readProjectXml } from "#common/planning/exchange/readProjectXml.ts"
import { writeProjectXml } from "#common/planning/exchange/writeProjectXml.ts"
import { readXml } from "#common/planning/exchange/xmlFields.ts"
import { newTask, type TaskLink } from "#common/planning/planning.ts"
import { outlineList } from "#common/planning/schedule/outline.ts"
import { computeSchedule } from "#common/planning/schedule/scheduler.ts"

const HEADER = { nom: "Exécution", debutLe: "2025-03-03", chomes: [{ du: "2025-08-04", au: "2025-08-22" }] }
const NOBODY = { lots: [], lieux: [] }
const LINK_TYPES = ["FD", "DD", "FF"] as const

/** Dates a planning, writes it as a project file and reads it back; told as text, to compare two platforms. */
export function planningRound(): string {
  // Durations run from 1 to 9 and start over: `t0` gets 1, `t8` gets 9, `t9` gets 1.
  const taches = Array.from({ length: 300 }, (_, rang) =>
    newTask({ id: `t${rang}`, rang, nom: `Tâche ${rang}`, duree: 1 + (rang % 9) }),
  )
  // Links each task to the one seven ranks later: index 0 joins `t0` to `t7`. Three types against
  // four lags give all twelve pairs.
  const liens = taches.slice(7).map((task, index): TaskLink => ({
    predecesseurId: `t${index}`,
    successeurId: task.id,
    type: LINK_TYPES[index % LINK_TYPES.length]!,
    decalage: index % 4,
  }))
  const schedule = computeSchedule(HEADER, taches, liens)
  if (!schedule.ok) throw new Error(schedule.erreur)
  const xml = writeProjectXml(HEADER, outlineList({ taches, liens }), liens, schedule, NOBODY)
  // Numbers the ids given while reading, `r0`, `r1` and so on, so they are the same at each run.
  let read = 0
  const back = readProjectXml(readXml(xml), () => `r${read++}`, NOBODY)
  // JSON would turn a `Map` into `{}`; its entries keep the content.
  return JSON.stringify({ schedule, back }, (_key, value) => (value instanceof Map ? [...value] : value))
}
