import { renumberSiblings, type SiblingLists, siblingLists } from "../edits/siblings.ts"
import type { PlanningTask } from "../planning.ts"
import { type PlanningMergeConflict, taskConflict } from "./mergeConflicts.ts"
import type { MergeSides } from "./mergeSides.ts"

interface OrderMerge {
  taches: PlanningTask[]
  repris: number
  conflits: PlanningMergeConflict[]
}

/**
 * Arranges the merged rows of each summary: a row that one window added or moved follows the row that it followed
 * there. Their `rang` can't tell, as each window numbered its rows anew.
 */
export function mergeOrder(taches: readonly PlanningTask[], { base, mine, saved }: MergeSides): OrderMerge {
  const [before, here, there] = [siblingLists(base), siblingLists(mine), siblingLists(saved)]
  const arranged: SiblingLists = new Map()
  const conflits: PlanningMergeConflict[] = []
  let repris = 0
  for (const [parent, rows] of siblingLists({ taches })) {
    const present = new Set(rows)
    const rowsIn = (lists: SiblingLists) => (lists.get(parent) ?? []).filter((id) => present.has(id))
    const [former, ours, theirs] = [rowsIn(before), rowsIn(here), rowsIn(there)]

    const moved = firstMisplaced(ours, former) && firstMisplaced(ours, theirs)
    const isTaken = moved !== undefined && firstMisplaced(theirs, former) === undefined
    if (isTaken) repris++
    else if (moved !== undefined) {
      const tache = taches.find(({ id }) => id === moved)!
      conflits.push(taskConflict(tache, "rang", ours.indexOf(moved), theirs.indexOf(moved)))
    }
    const woven = isTaken ? withGuests(ours, theirs) : withGuests(theirs, ours)
    const order = [...new Set([...woven, ...rows])]
    if (order.some((id, index) => id !== rows[index])) arranged.set(parent, order)
  }
  return { taches: renumberSiblings(taches, arranged), repris, conflits }
}

/** The first row that comes in another order among the rows that both lists hold. */
function firstMisplaced(rows: readonly string[], others: readonly string[]): string | undefined {
  const [here, there] = [new Set(rows), new Set(others)]
  const common = others.filter((id) => here.has(id))
  return rows.filter((id) => there.has(id)).find((id, index) => id !== common[index])
}

/** Adds the rows that only the other list holds, each after the row that it follows there. */
function withGuests(rows: readonly string[], others: readonly string[]): string[] {
  const known = new Set(rows)
  const all = [...rows]
  others.forEach((id, index) => {
    if (!known.has(id)) all.splice(all.indexOf(others[index - 1]!) + 1, 0, id)
  })
  return all
}
