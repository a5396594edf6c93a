import type { PlanningContent, PlanningEditResult } from "../planning.ts"
import { placeRows } from "./siblings.ts"

/** Adds another content whole, such as an imported file, after the rows of the top level. */
export function appendContent(content: PlanningContent, added: PlanningContent): PlanningEditResult {
  const tops = added.taches.filter((tache) => tache.parentId === null)
  const inside = added.taches.filter((tache) => tache.parentId !== null)
  const placed = placeRows(content, { dernierDe: null }, tops, inside)
  return {
    ok: true,
    contenu: { ...placed, liens: [...placed.liens, ...added.liens] },
    selection: tops.map((tache) => tache.id),
  }
}
