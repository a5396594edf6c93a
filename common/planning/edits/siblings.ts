import type { PlanningContent, PlanningTask } from "../planning.ts"
import { outlineTree } from "../schedule/outline.ts"

/** The rows of each summary (null: the top level) as the outline shows them, free to be rearranged. */
export type SiblingLists = Map<string | null, string[]>

export function siblingLists({ taches }: { taches: readonly PlanningTask[] }): SiblingLists {
  const { enfants } = outlineTree(taches)
  return new Map([...enfants].map(([parent, children]) => [parent, children.map((child) => child.id)]))
}

/** Writes rearranged lists back: each listed row takes that summary and its position. */
export function renumberSiblings(taches: readonly PlanningTask[], lists: SiblingLists): PlanningTask[] {
  const places = new Map<string, { parentId: string | null; rang: number }>()
  for (const [parentId, ids] of lists) ids.forEach((id, rang) => places.set(id, { parentId, rang }))
  return taches.map((tache) => {
    const place = places.get(tache.id)
    const stays = !place || (place.parentId === tache.parentId && place.rang === tache.rang)
    return stays ? tache : { ...tache, ...place }
  })
}

/** Where new rows go: right after a row, as its siblings, or last in a summary (null: the top level). */
export type RowPlace = { apres: string } | { dernierDe: string | null }

/** After this row, or at the end of the top level without one. */
export function afterRow(apres: string | null): RowPlace {
  return apres === null ? { dernierDe: null } : { apres }
}

/** Adds rows side by side; `inside` are the rows that they already hold. */
export function placeRows(
  content: PlanningContent,
  place: RowPlace,
  rows: readonly PlanningTask[],
  inside: readonly PlanningTask[] = [],
): PlanningContent {
  const lists = siblingLists(content)
  const parent = "apres" in place ? summaryOf(lists, place.apres) : place.dernierDe
  const siblings = lists.get(parent) ?? []
  const before = "apres" in place ? siblings.indexOf(place.apres) : -1
  const position = before < 0 ? siblings.length : before + 1
  const arranged = siblings.toSpliced(position, 0, ...rows.map((row) => row.id))
  const taches = renumberSiblings([...content.taches, ...rows, ...inside], new Map([[parent, arranged]]))
  return { ...content, taches }
}

function summaryOf(lists: SiblingLists, id: string): string | null {
  for (const [parent, ids] of lists) if (ids.includes(id)) return parent
  return null
}
