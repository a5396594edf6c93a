/*
 * Merges the links of two windows against their common base, matching them by the key of their
 * pair of tasks. The result starts as the saved links; changes made here are laid over it, then
 * removals made here, and links that lack a task go last. Where both sides changed the same link,
 * the saved one stays and a conflict tells what was left aside.
 */
import { pairKey } from "../edits/linkEdits.ts"
import type { TaskLink } from "../planning.ts"
import { linkSummaryText, type PlanningMergeConflict } from "./mergeConflicts.ts"
import { type MergeSides, sameValue } from "./mergeSides.ts"

interface LinkMerge {
  liens: TaskLink[]
  /**
   * Links taken from this window plus links removed because it removed them.
   */
  repris: number
  conflits: PlanningMergeConflict[]
  /** Names of the links taken from this window. */
  prises: string[]
}

/** Merges link by link among the tasks that are left; `refused` names links that are not taken. */
export function mergeLinks(
  { base, mine, saved }: MergeSides,
  refused: ReadonlySet<string>,
  present: ReadonlySet<string>,
): LinkMerge {
  const inBase = byPair(base.liens)
  const inMine = byPair(mine.liens)
  const inSaved = byPair(saved.liens)
  // Later entries overwrite earlier ones, so a task goes by its saved name, else its name here,
  // else its former one.
  const names = new Map([base, mine, saved].flatMap(({ taches }) => taches.map(({ id, nom }) => [id, nom])))
  const nameOf = (id: string) => names.get(id) ?? id
  const conflits: PlanningMergeConflict[] = []
  const conflict = (lien: TaskLink, mien?: TaskLink, enregistre?: TaskLink, champ = "lien") =>
    conflits.push({
      tacheId: lien.successeurId,
      nom: `${nameOf(lien.predecesseurId)} → ${nameOf(lien.successeurId)}`,
      champ,
      mien: linkSummaryText(mien),
      enregistre: linkSummaryText(enregistre),
    })

  const merged = new Map(inSaved)
  const taken = new Set<string>()
  for (const [pair, lien] of inMine) {
    const before = inBase.get(pair)
    const there = inSaved.get(pair)
    // Either nothing changed here or both windows hold the same link: the saved one already fits.
    if (sameValue(lien, before) || sameValue(lien, there)) continue
    if (!sameValue(there, before)) {
      conflict(lien, lien, there)
    } else if (refused.has(pair)) {
      conflict(lien, lien, there, "lien-incompatible")
    } else {
      merged.set(pair, lien)
      taken.add(pair)
    }
  }

  const tasksHere = new Set(mine.taches.map((tache) => tache.id))
  const hasBoth = (tasks: ReadonlySet<string>, lien: TaskLink) =>
    tasks.has(lien.predecesseurId) && tasks.has(lien.successeurId)
  let removed = 0
  for (const [pair, before] of inBase) {
    const there = inSaved.get(pair)
    if (inMine.has(pair) || !there) continue
    // Removed only because its task was: the task stays after all, and so does its link.
    if (!hasBoth(tasksHere, there) && hasBoth(present, there)) continue
    // A removal counts only if the saved link is still as it was in the base; a link changed
    // elsewhere stays.
    if (sameValue(there, before)) {
      merged.delete(pair)
      removed++
    } else {
      conflict(there, undefined, there)
    }
  }

  for (const [pair, lien] of merged) {
    if (hasBoth(present, lien)) continue
    merged.delete(pair)
    // `delete` is true only for a link taken above, so saved links go without a conflict, and
    // `repris` no longer counts this one.
    if (taken.delete(pair)) conflict(lien, lien)
  }
  return { liens: [...merged.values()], repris: taken.size + removed, conflits, prises: [...taken] }
}

function byPair(liens: readonly TaskLink[]): Map<string, TaskLink> {
  return new Map(liens.map((lien) => [pairKey(lien), lien]))
}
