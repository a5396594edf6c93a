import type { PlanningContent, PlanningHeader, PlanningPayload } from "../planning.ts"
import { contentFault } from "../schedule/linkNetwork.ts"
import { mergeLinks } from "./linkMerge.ts"
import type { PlanningMergeConflict } from "./mergeConflicts.ts"
import type { MergeSides } from "./mergeSides.ts"
import { mergeOrder } from "./orderMerge.ts"
import { mergeTasks } from "./taskMerge.ts"

export interface PlanningMergeResult {
  contenu: PlanningContent
  /** How many changes of this window were carried over. */
  repris: number
  conflits: PlanningMergeConflict[]
}

/**
 * Carries this window's changes since `base` over to what was saved elsewhere. Moves and links that no longer go
 * together with the saved planning are given up: the outcome always computes, unless the saved planning doesn't.
 */
export function mergePlanningContents(
  base: PlanningContent,
  mine: PlanningContent,
  saved: PlanningContent,
): PlanningMergeResult {
  const sides = { base, mine, saved }
  const whole = mergeWithout(new Set(), sides)
  if (contentFault(whole.contenu) === null) return inOrder(whole, sides)

  const refused = new Set(whole.structure)
  const isComputable = () => contentFault(mergeWithout(refused, sides).contenu) === null
  if (!isComputable()) {
    const conflict = { tacheId: "", nom: "", champ: "planning", mien: null, enregistre: null }
    return { contenu: saved, repris: 0, conflits: [conflict] }
  }
  /** Takes back the changes that fit, by halves: few of them don't. */
  const takeBack = (changes: readonly string[]) => {
    for (const change of changes) refused.delete(change)
    if (changes.length === 0 || isComputable()) return
    for (const change of changes) refused.add(change)
    if (changes.length === 1) return
    const half = changes.length >> 1
    takeBack(changes.slice(0, half))
    takeBack(changes.slice(half))
  }
  // A change may fit only after a later one.
  for (let before = Infinity; refused.size > 0 && refused.size < before;) {
    before = refused.size
    takeBack([...refused])
  }
  return inOrder(mergeWithout(refused, sides), sides)
}

/** Whether a planning computes doesn't depend on the order of its rows, so that order is merged once, at the end. */
function inOrder({ contenu, repris, conflits }: PlanningMergeResult, sides: MergeSides): PlanningMergeResult {
  const order = mergeOrder(contenu.taches, sides)
  return {
    contenu: { ...contenu, taches: order.taches },
    repris: repris + order.repris,
    conflits: [...conflits, ...order.conflits],
  }
}

/** The merge without some of this window's moves and links; `structure` names those that it takes. */
function mergeWithout(
  refused: ReadonlySet<string>,
  sides: MergeSides,
): PlanningMergeResult & { structure: string[] } {
  const tasks = mergeTasks(sides, refused)
  const links = mergeLinks(sides, refused, new Set(tasks.taches.map((tache) => tache.id)))
  return {
    contenu: { ...sides.saved, taches: tasks.taches, liens: links.liens },
    repris: tasks.repris + links.repris,
    conflits: [...tasks.conflits, ...links.conflits],
    structure: [...tasks.deplacees, ...links.prises],
  }
}

/** What an editor holds once a merge is applied. The header isn't merged: the one just read is in force as a whole. */
export function adoptMerge(
  fresh: PlanningPayload,
  merge: PlanningMergeResult,
): { header: PlanningHeader; enregistre: PlanningContent; present: PlanningContent } {
  const enregistre = { taches: fresh.taches, liens: fresh.liens }
  return { header: fresh.planning, enregistre, present: merge.repris > 0 ? merge.contenu : enregistre }
}
