/*
 * Adds, removes and replaces the links between tasks, returning a new content and leaving the one
 * received untouched. An ordered pair of ids identifies a link, whatever its type or lag, and the
 * two edits that add links use that key to avoid doubles. Chaining, pairing and unlinking return
 * the same content object when nothing changes. Loops through longer paths aren't looked for here.
 */
import type { PlanningContent, PlanningEditResult, TaskLink } from "../planning.ts"
import type { EnteringLink } from "../predecessorNotation.ts"
import { outlinePositions } from "../schedule/outline.ts"

/** Names the ordered pair that a link joins: a planning holds at most one link for each. */
export function pairKey({
  predecesseurId,
  successeurId,
}: Pick<TaskLink, "predecesseurId" | "successeurId">): string {
  // The length in front keeps ids with spaces apart: "a b" then "c" gives "3 a b c", while "a"
  // then "b c" gives "1 a b c".
  return `${predecesseurId.length} ${predecesseurId} ${successeurId}`
}

/** Links consecutive rows, finish to start, in outline order. */
export function linkChain(content: PlanningContent, ids: readonly string[]): PlanningEditResult {
  const { positionDe } = outlinePositions(content.taches)
  // An id without a position sorts after the placed rows.
  const place = (id: string) => positionDe(id) ?? Infinity
  // Duplicates go first, so a row can't be linked to itself and the consecutive pairs are all
  // distinct; `linked` therefore needs no update in the loop.
  const rows = [...new Set(ids)].sort((a, b) => (place(a) < place(b) ? -1 : 1))
  if (rows.length < 2) {
    return {
      ok: false,
      erreur: "Choisissez au moins deux tâches à lier (Maj ou ⌘ + clic).",
    }
  }
  const linked = new Set(content.liens.map(pairKey))
  const added: TaskLink[] = []
  for (let row = 1; row < rows.length; row++) {
    const lien: TaskLink = {
      predecesseurId: rows[row - 1]!,
      successeurId: rows[row]!,
      type: "FD",
      decalage: 0,
      decalagePct: null,
    }
    // A link the other way also counts as linked, since adding this one would close a loop of two
    // tasks. For A, B, C, D with C>B present, only A>B and C>D are added.
    const opposite = { predecesseurId: lien.successeurId, successeurId: lien.predecesseurId }
    if (!linked.has(pairKey(lien)) && !linked.has(pairKey(opposite))) added.push(lien)
  }
  const contenu = added.length === 0 ? content : { ...content, liens: [...content.liens, ...added] }
  return { ok: true, contenu, selection: [...ids] }
}

export function linkPair(content: PlanningContent, lien: TaskLink): PlanningEditResult {
  if (lien.predecesseurId === lien.successeurId) {
    return { ok: false, erreur: "Une tâche ne peut pas se précéder elle-même." }
  }
  const pair = pairKey(lien)
  // The existing link keeps its type and lag, and the result has no selection.
  if (content.liens.some((other) => pairKey(other) === pair)) return { ok: true, contenu: content }
  return {
    ok: true,
    contenu: { ...content, liens: [...content.liens, lien] },
    selection: [lien.successeurId],
  }
}

/** Removes every link of a single row, or only the links among several. */
export function unlinkTasks(content: PlanningContent, ids: readonly string[]): PlanningEditResult {
  const chosen = new Set(ids)
  // The count is of distinct ids, so one id given twice acts as a single row. With several, a link
  // goes only if both its ends are chosen; with none, nothing is removed.
  const liens = content.liens.filter(({ predecesseurId, successeurId }) =>
    chosen.size === 1
      ? !chosen.has(predecesseurId) && !chosen.has(successeurId)
      : !chosen.has(predecesseurId) || !chosen.has(successeurId),
  )
  const contenu = liens.length === content.liens.length ? content : { ...content, liens }
  return { ok: true, contenu, selection: [...ids] }
}

/** Replaces the links that enter a task; a pair that stays linked keeps the keys that the new link doesn't give. */
export function setPredecessors(
  content: PlanningContent,
  id: string,
  entering: readonly EnteringLink[],
): PlanningEditResult {
  // Keyed by predecessor, which is enough because these links all enter the same task.
  const former = new Map(
    content.liens.filter((lien) => lien.successeurId === id).map((lien) => [lien.predecesseurId, lien]),
  )
  // The order of the spreads matters: the new link's keys override the former ones, and
  // `successeurId` comes last so that the link enters this task. An empty `entering` removes all
  // the task's predecessors.
  const liens = [
    ...content.liens.filter((lien) => lien.successeurId !== id),
    ...entering.map((lien) => ({ ...former.get(lien.predecesseurId), ...lien, successeurId: id })),
  ]
  return { ok: true, contenu: { ...content, liens } }
}
