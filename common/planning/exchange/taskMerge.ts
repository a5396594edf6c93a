import type { PlanningTask } from "../planning.ts"
import { type PlanningMergeConflict, taskConflict } from "./mergeConflicts.ts"
import { type MergeSides, sameValue } from "./mergeSides.ts"

interface TaskMerge {
  taches: PlanningTask[]
  repris: number
  conflits: PlanningMergeConflict[]
  /** Names of the moves taken from this window. */
  deplacees: string[]
}

/** Merges task by task and field by field, but for `rang` (orderMerge.ts); `refused` names moves that stay undone. */
export function mergeTasks({ base, mine, saved }: MergeSides, refused: ReadonlySet<string>): TaskMerge {
  const inBase = byId(base.taches)
  const inMine = byId(mine.taches)
  const inSaved = byId(saved.taches)
  const merge: TaskMerge = { taches: [], repris: 0, conflits: [], deplacees: [] }

  for (const tache of mine.taches) {
    const before = inBase.get(tache.id)
    if (before && !inSaved.has(tache.id) && !sameTask(tache, before)) {
      merge.conflits.push(taskConflict(tache, "supprimee-ailleurs", tache.nom, null))
    }
  }

  for (const tache of saved.taches) {
    const here = inMine.get(tache.id)
    const before = inBase.get(tache.id)
    if (here) {
      merge.taches.push(mergeFields(merge, before, here, tache, refused))
    } else if (!before) {
      merge.taches.push(tache)
    } else if (sameTask(tache, before)) {
      merge.repris++
    } else {
      merge.taches.push(tache)
      merge.conflits.push(taskConflict(tache, "suppression", null, tache.nom))
    }
  }

  for (const tache of mine.taches) {
    if (inBase.has(tache.id) || inSaved.has(tache.id)) continue
    merge.repris++
    if (refused.has(moveName(tache))) {
      merge.conflits.push(taskConflict(tache, "ajout", inMine.get(tache.parentId!)?.nom, null))
      merge.taches.push({ ...tache, parentId: null })
    } else {
      merge.taches.push(tache)
      if (tache.parentId !== null) merge.deplacees.push(moveName(tache))
    }
  }

  const present = byId(merge.taches)
  merge.taches = merge.taches.map((tache) => {
    const parent = tache.parentId
    if (parent === null || present.has(parent)) return tache
    const summary = inSaved.get(parent) ?? inMine.get(parent) ?? inBase.get(parent)
    merge.conflits.push(taskConflict(tache, "parentId", summary?.nom ?? parent, null))
    return { ...tache, parentId: null }
  })
  return merge
}

/** Without a `before`, the task was added here and saved without this window knowing. */
function mergeFields(
  merge: TaskMerge,
  before: PlanningTask | undefined,
  here: PlanningTask,
  there: PlanningTask,
  refused: ReadonlySet<string>,
): PlanningTask {
  const was = fieldsOf(before ?? {})
  const mine = fieldsOf(here)
  const merged = fieldsOf({ ...there })
  for (const key of new Set([...Object.keys(mine), ...Object.keys(was)])) {
    const saved = merged[key]
    if (key === "rang" || sameValue(mine[key], was[key]) || sameValue(mine[key], saved)) continue
    if (!sameValue(saved, was[key])) {
      // A saved place at the top level would read as a summary that vanished.
      const champ = key === "parentId" && saved === null ? "deplacement" : key
      merge.conflits.push(taskConflict(there, champ, mine[key], saved))
    } else if (key === "parentId" && refused.has(moveName(here))) {
      merge.conflits.push(taskConflict(there, "deplacement", null, null))
    } else {
      merged[key] = mine[key]
      merge.repris++
      if (key === "parentId") merge.deplacees.push(moveName(here))
    }
  }
  return merged as unknown as PlanningTask
}

/** A row that others pushed up or down has not changed. */
function sameTask(a: PlanningTask, b: PlanningTask): boolean {
  return sameValue({ ...a, rang: 0 }, { ...b, rang: 0 })
}

function byId(taches: readonly PlanningTask[]): Map<string, PlanningTask> {
  return new Map(taches.map((tache) => [tache.id, tache]))
}

/** A task may hold keys that this version doesn't know. */
function fieldsOf(tache: Partial<PlanningTask>): Record<string, unknown> {
  return tache as Record<string, unknown>
}

function moveName({ id }: PlanningTask): string {
  return `tache ${id}`
}
