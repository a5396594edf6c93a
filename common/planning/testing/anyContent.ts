/*
 * Generates random plannings for property tests. Rows and links are drawn separately with plain
 * numbers, then mapped to tasks and links whose ids come from row positions. The second generator
 * builds on the first and filters its links, so both share one shape of data.
 */
import * as fc from "fast-check"
import type { PlanningContent, PlanningTask, TaskLink } from "../planning.ts"
import { contentFault } from "../schedule/linkNetwork.ts"
import { tasks } from "./contents.ts"

/**
 * Stopping at 28 keeps to four weeks of one month, close enough for constraints, actual dates and
 * deadlines to collide often.
 */
const date = fc.integer({ min: 1, max: 28 }).map((day) => `2025-03-${String(day).padStart(2, "0")}`)
const dated = fc.record({
  contrainte: fc.constantFrom<PlanningTask["contrainte"][]>(
    "DPTOT",
    "DEBUT_AU_PLUS_TOT_LE",
    "FIN_AU_PLUS_TOT_LE",
    "DEBUT_AU_PLUS_TARD_LE",
    "FIN_AU_PLUS_TARD_LE",
    "DOIT_COMMENCER_LE",
    "DOIT_FINIR_LE",
  ),
  contrainteLe: fc.option(date),
  debutReelLe: fc.option(date),
  finReelleLe: fc.option(date),
  echeanceLe: fc.option(date),
})
const row = fc.record({
  above: fc.option(fc.nat(11)),
  duree: fc.nat(6),
  dates: fc.option(dated, { freq: 3 }),
})
const link = fc.record({
  from: fc.nat(11),
  to: fc.nat(11),
  type: fc.constantFrom("FD" as const, "DD" as const, "FF" as const, "DF" as const),
  decalage: fc.integer({ min: -4, max: 4 }),
  decalagePct: fc.option(fc.integer({ min: -150, max: 150 }), { freq: 3 }),
})
/** Small plannings that may break any rule of links. */
export const anyContent = fc
  .tuple(fc.array(row, { minLength: 1, maxLength: 12 }), fc.array(link, { maxLength: 14 }))
  .map(([rows, drawn]): PlanningContent => {
    // A parent is kept only if it stands on an earlier row, so the outline can't loop: row 3
    // drawing 5 becomes a root. Null `dates` spread nothing and leave the defaults.
    const taches = rows.map(({ above, duree, dates }, index) => ({
      ...tasks({ [`t${index}`]: duree })[0]!,
      rang: index,
      parentId: above !== null && above < index ? `t${above}` : null,
      ...dates,
    }))
    // Ends are drawn up to 11 whatever the number of rows, so a link may name an absent task, join
    // a task to itself or repeat another.
    const liens = drawn.map(({ from, to, ...rest }) => ({
      predecesseurId: `t${from}`,
      successeurId: `t${to}`,
      ...rest,
    }))
    return { taches, liens }
  })
/** Plannings that compute. */
export const validContent = anyContent.map(({ taches, liens }) => ({
  taches,
  liens: liens.reduce<TaskLink[]>((kept, lien) => {
    // Links are tried in order together with those already kept. One that brings a fault is
    // dropped alone, and the next is tried against the same kept list, so order decides which of
    // two conflicting links survives.
    const more = [...kept, lien]
    return contentFault({ taches, liens: more }) === null ? more : kept
  }, []),
}))
