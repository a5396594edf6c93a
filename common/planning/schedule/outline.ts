import type { PlanningContent, PlanningTask } from "../planning.ts"

/**
 * Tasks counted in outline order: depth first, children by `rang` then by id, so that a summary stands just before all
 * that it holds. A task whose summary is gone is at the top level; a task in a loop of parents is left out, and so is
 * all but one of several tasks with the same id.
 */
export interface OutlinePositions {
  taches: PlanningTask[]
  /** How many different ids the tasks have. */
  identifiants: number
  positionDe: (id: string) => number | undefined
  /** Position of the summary, or -1. */
  parent: Int32Array
  /** Position of the last task below, or the task's own for a leaf. */
  derniere: Int32Array
}

export function outlinePositions(taches: readonly PlanningTask[]): OutlinePositions {
  const indexes = new Map<string, number>()
  for (let index = 0; index < taches.length; index++) indexes.set(taches[index]!.id, index)

  const topLevel: number[] = []
  const children = Array.from<number[] | undefined>({ length: taches.length })
  for (let index = 0; index < taches.length; index++) {
    const { id, parentId } = taches[index]!
    if (indexes.size < taches.length && indexes.get(id) !== index) continue
    const above = parentId === null ? undefined : indexes.get(parentId)
    if (above === undefined) topLevel.push(index)
    else (children[above] ??= []).push(index)
  }

  const bySiblingOrder = (a: number, b: number) => compareSiblings(taches[a]!, taches[b]!)
  const listed: PlanningTask[] = []
  const positions = new Int32Array(taches.length).fill(-1)
  const parent = new Int32Array(taches.length)
  const derniere = new Int32Array(taches.length)
  const waiting = topLevel.sort(bySiblingOrder).reverse()
  while (waiting.length > 0) {
    const index = waiting.pop()!
    const tache = taches[index]!
    const position = listed.push(tache) - 1
    positions[index] = position
    parent[position] = tache.parentId === null ? -1 : (positions[indexes.get(tache.parentId) ?? -1] ?? -1)
    const below = children[index]?.sort(bySiblingOrder)
    for (let child = (below?.length ?? 0) - 1; child >= 0; child--) waiting.push(below![child]!)
  }
  for (let position = listed.length - 1; position >= 0; position--) {
    derniere[position] = Math.max(derniere[position]!, position)
    const above = parent[position]!
    if (above >= 0) derniere[above] = Math.max(derniere[above]!, derniere[position]!)
  }
  return {
    taches: listed,
    identifiants: indexes.size,
    positionDe: (id) => {
      const position = positions[indexes.get(id) ?? -1]
      return position === -1 ? undefined : position
    },
    parent,
    derniere,
  }
}

function compareSiblings(a: PlanningTask, b: PlanningTask): number {
  return a.rang - b.rang || (a.id < b.id ? -1 : a.id > b.id ? 1 : 0)
}

export interface Outline {
  parId: Map<string, PlanningTask>
  /** Children in order; the top level under null. */
  enfants: Map<string | null, PlanningTask[]>
  ordre: string[]
  niveau: Map<string, number>
}

export function outlineTree(taches: readonly PlanningTask[]): Outline {
  const { taches: listed, parent } = outlinePositions(taches)
  const enfants = new Map<string | null, PlanningTask[]>()
  const niveau = new Map<string, number>()
  listed.forEach((tache, position) => {
    const above = listed[parent[position]!]?.id ?? null
    const siblings = enfants.get(above)
    if (siblings) siblings.push(tache)
    else enfants.set(above, [tache])
    niveau.set(tache.id, above === null ? 0 : niveau.get(above)! + 1)
  })
  return {
    parId: new Map(taches.map((tache) => [tache.id, tache])),
    enfants,
    ordre: listed.map((tache) => tache.id),
    niveau,
  }
}

export interface OutlineEntry {
  t: PlanningTask
  niveau: number
}

export function outlineList(content: PlanningContent): OutlineEntry[] {
  const { parId, ordre, niveau } = outlineTree(content.taches)
  return ordre.map((id) => ({ t: parId.get(id)!, niveau: niveau.get(id)! }))
}

/** The tasks that name exactly this parent: those whose summary is gone aren't at the top level here. */
export function childrenOf(content: PlanningContent, parentId: string | null): PlanningTask[] {
  return content.taches.filter((tache) => tache.parentId === parentId).sort((a, b) => a.rang - b.rang)
}

/** The chosen tasks with everything below them, in outline order. */
export function subtreesOf(content: PlanningContent, ids: Iterable<string>): PlanningTask[] {
  const chosen = new Set(ids)
  return outlinePositions(content.taches).taches.filter(({ id, parentId }) => {
    if (parentId !== null && chosen.has(parentId)) chosen.add(id)
    return chosen.has(id)
  })
}

/** Ids of the tasks below a task, at any depth. */
export function descendantsOf(content: PlanningContent, id: string): string[] {
  return subtreesOf(content, [id])
    .map((tache) => tache.id)
    .filter((below) => below !== id)
}

/** The summaries to fold so that this many levels stay visible; none without a level. */
export function collapsedForLevel(content: PlanningContent, level: number | null): string[] {
  if (level === null) return []
  const { enfants, ordre, niveau } = outlineTree(content.taches)
  return ordre.filter((id) => enfants.has(id) && niveau.get(id)! >= level - 1)
}
