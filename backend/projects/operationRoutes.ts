/*
 * Shows project records as operations, under other field names and with their number of lots. A
 * project counts as an operation once its sheet is filled in, so posting an operation either
 * completes a project that exists or creates one with its sheet. The answers are built by
 * toOperation from the record and the counts of countsOf.
 */
import { z } from "zod"
import { type Operation, TYPOLOGIES } from "#common/projects/project.ts"
import { Refusal } from "#backend/http/refusal.ts"
import { get, post, type Route } from "#backend/http/route.ts"
import type { Records } from "#backend/storage/records.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { createProject, lots, type Project, projects } from "./projectTable.ts"

const requiredText = z.string().trim().min(1)

export const operationRoutes: Route[] = [
  get("/api/operation", {
    query: z.object({
      page: z.coerce.number().int().min(1).default(1),
      limit: z.coerce.number().int().min(1).default(100),
    }),
    answer({ records, query: { page, limit } }) {
      // An archived one listed here would come back to the screen as a project of its own.
      const all = records
        .list(projects, { where: { archived: false }, descending: true })
        .filter((project) => project.sheet)
      const counts = countsOf(records)
      // Pages start at 1 and are cut in memory, after the filter on the sheet. With five
      // operations, page 2 and limit 3 give slice(3, 6): two items, and 6 < 5 is false, so nothing
      // follows.
      const operations = all
        .slice((page - 1) * limit, page * limit)
        .map((project) => toOperation(project, counts))
      return { operations, pagination: { total: all.length, hasMore: page * limit < all.length } }
    },
  }),

  post("/api/operation", {
    body: z.object({
      projetId: z.string().optional(),
      operation: z.object({
        nom: requiredText,
        localisation: requiredText,
        typologie: z.enum(TYPOLOGIES),
      }),
    }),
    // The path names no project here, so the body may; without projetId the handler gets none and
    // creates one.
    project: ({ body }) => body.projetId,
    answer({ records, project, body: { operation } }) {
      // A sheet is filled in once: a second attempt is refused before anything is written.
      if (project?.sheet) throw new Refusal(409, "La fiche de ce projet est déjà renseignée.")
      const { nom: name, localisation: address, typologie } = operation
      // On an existing project this replaces the name and the address too, since both views read
      // the same fields.
      const filled = { name, address, sheet: { typologie, dateDemarrage: null } }
      const written = project ? records.update(projects, project.id, filled) : createProject(records, filled)
      return { operation: toOperation(written, countsOf(records)) }
    },
  }),

  get("/api/operation/:operation", {
    answer({ records, project, rightsOn }) {
      // The project exists but has no sheet, so as an operation it is not found.
      if (!project.sheet) throw new Refusal(404)
      return { ...toOperation(project, countsOf(records)), mesDroits: rightsOn(project) }
    },
  }),

  post("/api/operation/:operation/lots", {
    body: z.object({
      num: requiredText,
      designation: requiredText,
      entrepriseNom: requiredText.nullish(),
    }),
    answer({ records, project, body }) {
      // A company left out becomes null, so the stored lot and the answer both carry the field.
      const lot = { ...body, entrepriseNom: body.entrepriseNom ?? null }
      return { lot: { id: records.create(lots, lot, { project: project.id }).id, ...lot } }
    },
  }),
]

/** How many records of each kind the projects have, read at once for the whole list. */
function countsOf(records: Records) {
  return { lots: records.countByProject(lots) }
}

function toOperation(project: Stored<Project>, counts: ReturnType<typeof countsOf>): Operation {
  // A project without lots may have no entry in the counts, hence the 0. The other defaults stand
  // in for an address or a sheet that is null.
  const { id, name, address, sheet, archived, createdAt, updatedAt } = project
  return {
    id,
    nom: name,
    localisation: address ?? "",
    typologie: sheet?.typologie ?? "AUTRE",
    dateDemarrage: sheet?.dateDemarrage ?? null,
    archived,
    createdAt,
    updatedAt,
    _count: { lots: counts.lots.get(id) ?? 0 },
  }
}
