/*
 * Adds, patches and deletes rows by building a new content around them. Insertions go through
 * placeRows, which renumbers the siblings, while links are rewritten here when a row comes between
 * two others or goes away. Inserted rows get their ids from newTask, and `selection` hands these
 * back to the caller. A patch or a deletion that finds no row returns the content object it was
 * given.
 */
import { newTask, type PlanningContent, type PlanningEditResult, type PlanningTask } from "../planning.ts"
import { subtreesOf } from "../schedule/outline.ts"
import { afterRow, placeRows, siblingLists } from "./siblings.ts"

/** Inserts a row after another; a finish-to-start link to the row that followed now passes through it. */
export function insertTask(
  content: PlanningContent,
  apres: string | null,
  fields: Partial<PlanningTask> = {},
): PlanningEditResult & { ok: true; selection: [string] } {
  const tache = newTask(fields)
  const siblings = [...siblingLists(content).values()].find((ids) => apres !== null && ids.includes(apres))
  // Undefined when `apres` is null, unknown or last among its siblings; no link is split then.
  const next = siblings?.[siblings.indexOf(apres!) + 1]
  // A link A → B of type FD with a lag of 2 becomes A → new without lag and new → B with the lag
  // of 2, so the wait before B is kept once.
  const liens = content.liens.flatMap((lien) =>
    lien.predecesseurId === apres && lien.successeurId === next && lien.type === "FD"
      ? [
          { ...lien, successeurId: tache.id, decalage: 0, decalagePct: null },
          { ...lien, predecesseurId: tache.id },
        ]
      : [lien],
  )
  return {
    ok: true,
    contenu: { ...placeRows(content, afterRow(apres), [tache]), liens },
    selection: [tache.id],
  }
}

export interface BuildingRows {
  id: string
  nom: string
  niveaux: { nom: string }[]
}

/** One row for each building, holding one row for each of its levels. */
export function insertBuildings(
  content: PlanningContent,
  apres: string | null,
  buildings: readonly BuildingRows[],
): PlanningEditResult {
  if (buildings.length === 0) return { ok: false, erreur: "Choisissez au moins un bâtiment." }
  const rows = buildings.map(({ id, nom }) => newTask({ nom, lieuId: id }))
  // `rows` and `buildings` share their indexes, which gives each level its summary. The levels
  // number themselves from 0 because placeRows renumbers only the list that receives the
  // buildings.
  const levels = buildings.flatMap(({ id, niveaux }, building) =>
    niveaux.map(({ nom }, rang) => newTask({ parentId: rows[building]!.id, rang, nom, lieuId: id })),
  )
  return {
    ok: true,
    contenu: placeRows(content, afterRow(apres), rows, levels),
    selection: rows.map((row) => row.id),
  }
}

export function patchTask(
  content: PlanningContent,
  id: string,
  fields: Partial<Omit<PlanningTask, "id">>,
): PlanningEditResult & { ok: true } {
  if (!content.taches.some((tache) => tache.id === id)) return { ok: true, contenu: content }
  // `id` is spread last, so no patch can change it and break the links and children that refer to
  // it.
  const taches = content.taches.map((tache) => (tache.id === id ? { ...tache, ...fields, id } : tache))
  return { ok: true, contenu: { ...content, taches } }
}

/** Removes rows with all that they hold and every link of any of them. */
export function deleteTasks(
  content: PlanningContent,
  ids: readonly string[],
): PlanningEditResult & { ok: true } {
  const removed = new Set(subtreesOf(content, ids).map((tache) => tache.id))
  if (removed.size === 0) return { ok: true, contenu: content, selection: [] }
  return {
    ok: true,
    contenu: {
      ...content,
      taches: content.taches.filter((tache) => !removed.has(tache.id)),
      liens: content.liens.filter(
        (lien) => !removed.has(lien.predecesseurId) && !removed.has(lien.successeurId),
      ),
    },
    selection: [],
  }
}
