/*
 * Rearranges rows by moving their ids between lists of siblings. Each edit takes fresh lists from
 * siblingLists, splices ids from one to another and notes in `changed` the lists that need new
 * numbers; `rearranged` then has renumberSiblings write `parentId` and `rang` back. Each step
 * reads the lists as the step before left them, so the order in which chosen rows are handled
 * decides the result.
 */
import type { PlanningContent, PlanningEditResult } from "../planning.ts"
import { outlinePositions } from "../schedule/outline.ts"
import { quoted } from "../wording.ts"
import { renumberSiblings, type SiblingLists, siblingLists } from "./siblings.ts"

/** Each row becomes the last child of the row above it at its level. */
export function indentTasks(content: PlanningContent, ids: readonly string[]): PlanningEditResult {
  const lists = siblingLists(content)
  const changed: SiblingLists = new Map()
  // Top down, so neighbours stay together: with A, B, C and both B and C chosen, B goes into A,
  // then C finds A just above it and lands after B.
  for (const { id, nom } of rowsInOrder(content, ids)) {
    const { siblings, position } = placeOf(lists, id)
    const above = siblings[position - 1]
    if (above === undefined) {
      const erreur = `${quoted(nom)} n’a pas de tâche au-dessus d’elle, au même niveau, pour la contenir.`
      return { ok: false, erreur }
    }
    // The list that the row leaves isn't noted here: a gap in `rang` keeps the order of the
    // others.
    siblings.splice(position, 1)
    changed.set(above, childList(lists, above))
    childList(lists, above).push(id)
  }
  return rearranged(content, changed, ids)
}

/** Each row goes up one level, after its former summary, and takes the rows that followed it as children. */
export function outdentTasks(content: PlanningContent, ids: readonly string[]): PlanningEditResult {
  const lists = siblingLists(content)
  const changed: SiblingLists = new Map()
  // Bottom up, so that a chosen child of a chosen summary rises one level, not two: it first lands
  // after the summary, which then takes it back as a follower.
  for (const { id } of rowsInOrder(content, ids).reverse()) {
    const { parent, siblings, position } = placeOf(lists, id)
    if (parent === null) continue
    const [, ...followers] = siblings.splice(position)
    if (followers.length > 0) {
      childList(lists, id).push(...followers)
      changed.set(id, childList(lists, id))
    }
    const above = placeOf(lists, parent)
    above.siblings.splice(above.position + 1, 0, id)
    changed.set(above.parent, above.siblings)
  }
  return rearranged(content, changed, ids)
}

/** Swaps a row with its sibling before (-1) or after (+1). */
export function moveTask(content: PlanningContent, id: string, step: -1 | 1): PlanningEditResult {
  // placeOf throws on an unknown id, so this check comes first.
  if (rowsInOrder(content, [id]).length === 0) return { ok: false, erreur: "Ligne introuvable." }
  const { parent, siblings, position } = placeOf(siblingLists(content), id)
  const other = siblings[position + step]
  if (other === undefined) return { ok: true, contenu: content, selection: [id] }
  siblings[position] = other
  siblings[position + step] = id
  return rearranged(content, new Map([[parent, siblings]]), [id])
}

function rowsInOrder(content: PlanningContent, ids: readonly string[]) {
  const chosen = new Set(ids)
  return outlinePositions(content.taches).taches.filter((tache) => chosen.has(tache.id))
}

/**
 * Returns the very array kept in `lists`, so later pushes also show in `changed`.
 */
function childList(lists: SiblingLists, parent: string): string[] {
  const children = lists.get(parent) ?? []
  lists.set(parent, children)
  return children
}

function placeOf(lists: SiblingLists, id: string) {
  for (const [parent, siblings] of lists) {
    const position = siblings.indexOf(id)
    if (position >= 0) return { parent, siblings, position }
  }
  throw new Error(`Row ${id} is in no list of siblings.`)
}

function rearranged(
  content: PlanningContent,
  changed: SiblingLists,
  ids: readonly string[],
): PlanningEditResult {
  const contenu =
    changed.size === 0 ? content : { ...content, taches: renumberSiblings(content.taches, changed) }
  return { ok: true, contenu, selection: [...ids] }
}
