/*
 * Copies rows with their subtrees and pastes them elsewhere, once or repeatedly, without changing
 * the content received. A clip is itself a small planning content that still carries the original
 * ids; pasting maps them to new ones, and that map then lets the shifted copies be tied to their
 * originals by start-to-start links. Nothing here computes the schedule.
 */
import {
  newTaskId,
  type PlanningContent,
  type PlanningEditResult,
  type PlanningTask,
  type TaskLink,
} from "../planning.ts"
import { childrenOf, subtreesOf } from "../schedule/outline.ts"
import { afterRow, placeRows, type RowPlace } from "./siblings.ts"

/** Rows with everything below them, in outline order, and the links among them. */
export function copyClip(content: PlanningContent, ids: readonly string[]): PlanningContent {
  const taches = subtreesOf(content, ids)
  const inside = new Set(taches.map((tache) => tache.id))
  // A link with one end outside is dropped, so both ends of a clip's link can be found when it is
  // pasted.
  const liens = content.liens.filter(
    (lien) => inside.has(lien.predecesseurId) && inside.has(lien.successeurId),
  )
  return { taches, liens }
}

export interface ClipOptions {
  /** Filled with the new id of each copied task. */
  correspondance?: Map<string, string>
  /**
   * `isTop` is true for a row that has no parent within the clip.
   */
  renommer?: (nom: string, isTop: boolean) => string
  /**
   * Applied to constraint dates only; without it they are copied as they are.
   */
  decaler?: (date: string) => string
}

/** Adds a copy of the clip after a row: fresh ids, nothing done yet. */
export function insertClip(
  content: PlanningContent,
  clip: PlanningContent,
  apres: string | null,
  options: ClipOptions = {},
): PlanningEditResult {
  return pasteClip(content, clip, afterRow(apres), options)
}

function pasteClip(
  content: PlanningContent,
  clip: PlanningContent,
  place: RowPlace,
  { correspondance = new Map(), renommer, decaler }: ClipOptions,
): PlanningEditResult {
  if (clip.taches.length === 0) return { ok: false, erreur: "Rien à coller." }
  // All new ids are assigned before any row is copied, so parents and links can refer to rows in
  // any order.
  for (const { id } of clip.taches) correspondance.set(id, newTaskId())

  const tops: PlanningTask[] = []
  const inside: PlanningTask[] = []
  for (const tache of clip.taches) {
    // A parent outside the clip has no new id, so the row becomes a top row and takes its parent
    // from `place`.
    const parentId = (tache.parentId !== null && correspondance.get(tache.parentId)) || null
    const copy: PlanningTask = {
      ...tache,
      id: correspondance.get(tache.id)!,
      parentId,
      nom: renommer ? renommer(tache.nom, parentId === null) : tache.nom,
      contrainteLe: tache.contrainteLe && decaler ? decaler(tache.contrainteLe) : tache.contrainteLe,
      avancement: 0,
      debutReelLe: null,
      finReelleLe: null,
    }
    if (parentId === null) tops.push(copy)
    else inside.push(copy)
  }
  // The non-null assertions rely on the clip holding both ends of its links, as `copyClip`
  // ensures.
  const liens = clip.liens.map((lien) => ({
    ...lien,
    predecesseurId: correspondance.get(lien.predecesseurId)!,
    successeurId: correspondance.get(lien.successeurId)!,
  }))
  const placed = placeRows(content, place, tops, inside)
  return {
    ok: true,
    contenu: { ...placed, liens: [...placed.liens, ...liens] },
    selection: tops.map((top) => top.id),
  }
}

/** Copies a row with its subtree right after it; the copy starts `decalage` working days after the original. */
export function duplicateShifted(
  content: PlanningContent,
  id: string,
  nom: string,
  decalage: number,
  decaler: (date: string) => string,
): PlanningEditResult {
  const clip = copyClip(content, [id])
  const copies = new Map<string, string>()
  const pasted = insertClip(content, clip, id, {
    correspondance: copies,
    // Only the top row takes the new name; the rows below it keep theirs.
    renommer: (name, isTop) => (isTop ? nom : name),
    decaler,
  })
  if (!pasted.ok) return pasted
  // Tying the entry tasks is enough, since the copied links carry the rest of the sequence. With
  // x>y and a free z, only x and z are tied to their copies.
  const ties = entryTasks(clip).map((entry) => startTie(entry, copies.get(entry)!, decalage))
  return { ...pasted, contenu: { ...pasted.contenu, liens: [...pasted.contenu.liens, ...ties] } }
}

/** Copies what a row holds under each target; each copy starts `decalage` working days after the one before. */
export function repeatUnder(
  content: PlanningContent,
  source: string,
  targets: readonly string[],
  decalage: number,
  decaler: (date: string, copy: number) => string,
): PlanningEditResult {
  const repeated = childrenOf(content, source).map((child) => child.id)
  if (repeated.length === 0) return { ok: false, erreur: "Cette ligne ne contient aucune tâche à répéter." }
  if (targets.includes(source)) return { ok: false, erreur: "Une ligne ne se répète pas sous elle-même." }

  // The clip is taken once, before any paste, so no copy can end up inside a later one.
  const clip = copyClip(content, repeated)
  const entries = entryTasks(clip)
  let contenu = content
  // The map goes from original ids to those of the latest copy. It starts by mapping entries to
  // themselves, so the first copy is tied to the original rows.
  let previous = new Map(entries.map((entry) => [entry, entry]))
  const selection: string[] = []
  for (const [index, target] of targets.entries()) {
    // A missing target refuses the whole call: the copies already made exist only in `contenu`,
    // which is then dropped.
    if (!content.taches.some((tache) => tache.id === target)) {
      return { ok: false, erreur: "Une ligne visée n’existe pas." }
    }
    const copies = new Map<string, string>()
    // `decaler` receives the original's date and the copy's number from 1, not the date of the
    // previous copy.
    const pasted = pasteClip(
      contenu,
      clip,
      { dernierDe: target },
      { correspondance: copies, decaler: (date) => decaler(date, index + 1) },
    )
    if (!pasted.ok) return pasted
    // With a `decalage` of 5, the first copy starts 5 days after the original and the second 5
    // days after the first, through the chain of links.
    const ties = entries.map((entry) => startTie(previous.get(entry)!, copies.get(entry)!, decalage))
    contenu = { ...pasted.contenu, liens: [...pasted.contenu.liens, ...ties] }
    selection.push(...(pasted.selection ?? []))
    previous = copies
  }
  return { ok: true, contenu, selection }
}

/** The clip's leaf tasks that nothing in the clip precedes. */
function entryTasks({ taches, liens }: PlanningContent): string[] {
  // Parents of the clip's top rows, null included, also land in this set; they match no row of the
  // clip, so they do no harm.
  const summaries = new Set(taches.map((tache) => tache.parentId))
  const driven = new Set(liens.map((lien) => lien.successeurId))
  return taches.map((tache) => tache.id).filter((id) => !summaries.has(id) && !driven.has(id))
}

/**
 * "DD" ties start to start, so the copy doesn't wait for its original to finish.
 */
function startTie(predecesseurId: string, successeurId: string, decalage: number): TaskLink {
  return { predecesseurId, successeurId, type: "DD", decalage, decalagePct: null }
}
