/*
 * Lists, creates, reads, changes and deletes projects. What goes out passes through toMoexProject,
 * which leaves out the site sheet; the operation routes handle that part of the same record.
 * Archiving, restoring and deleting ask for one and the same permission.
 */
import { z } from "zod"
import { MAX_WORKING_FOLDERS, type MoexProject } from "#common/projects/project.ts"
import { requireRights } from "#backend/access/projectRights.ts"
import { Refusal } from "#backend/http/refusal.ts"
import { get, patch, post, remove, type Route } from "#backend/http/route.ts"
import { profiles } from "#backend/settings/identityTables.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { createProject, type Project, projects } from "./projectTable.ts"

export const moexProjectRoutes: Route[] = [
  get("/api/moex/projects", {
    query: z.object({
      archived: z.literal("1").optional(),
      limit: z.coerce.number().int().min(1).optional(),
      offset: z.coerce.number().int().min(0).optional(),
    }),
    answer({ records, query: { archived, limit, offset = 0 } }) {
      const selection = { where: { archived: archived === "1" } }
      // The list and the count share one selection, or the comparison would be wrong. With five
      // projects and a limit of 2, offset 2 gives 2 + 2 < 5, so there is more; offset 4 gives 4 +
      // 1 < 5, which is false.
      const page = records.list(projects, { ...selection, descending: true, limit, offset })
      // Without this header a page takes what it got for the whole list.
      const hasMore = offset + page.length < records.count(projects, selection)
      return Response.json(page.map(toMoexProject), { headers: { "x-has-more": String(hasMore) } })
    },
  }),

  post("/api/moex/projects", {
    body: z.object({
      name: z.string().trim().min(2, "Donnez un nom d’au moins deux caractères.").max(120),
    }),
    answer({ records, user, body: { name } }) {
      // A saved profile may hold an empty posture, which ?? would let through; the project takes
      // null instead.
      const posture = records.find(profiles, user.id)?.posture || null
      return toMoexProject(createProject(records, { name, posture }))
    },
  }),

  get("/api/moex/projects/:project", {
    owner: projects,
    answer: ({ owner }) => toMoexProject(owner),
  }),

  patch("/api/moex/projects/:project", {
    owner: projects,
    // The rights asked for depend on the change.
    project: null,
    body: z.object({
      archived: z.boolean().optional(),
      workingFolders: z
        .array(z.string().min(1))
        .max(MAX_WORKING_FOLDERS, "Un projet a dix dossiers de travail au plus.")
        .optional(),
    }),
    answer({ records, owner, rightsOn, body }) {
      // Only an absent field avoids the permission: false is a change too, so restoring asks for
      // the same right as archiving.
      const permission = body.archived === undefined ? undefined : "SUPPRIMER_CHANTIER"
      requireRights(rightsOn(owner), { permission, changes: true })
      return toMoexProject(records.update(projects, owner.id, body))
    },
  }),

  remove("/api/moex/projects/:project", {
    owner: projects,
    permission: "SUPPRIMER_CHANTIER",
    answer({ records, jobs, user, owner }) {
      // Checked before the removal, so that no running job loses the records it works on.
      if (jobs.isBusyWith(user.tenant, owner.id)) throw new Refusal(409, STILL_BUSY)
      records.removeProject(owner.id)
    },
  }),
]

/**
 * Declared below the routes that use it, which works because handlers run only after the module
 * has loaded.
 */
const STILL_BUSY =
  "Orvel travaille encore sur ce projet : rien n’a été supprimé. Réessayez quand il aura terminé."

function toMoexProject(project: Stored<Project>): MoexProject {
  // Fields are picked by name, so one added to the record stays private until it is listed here.
  const { id, name, address, phase, posture, workingFolders, archived, createdAt, updatedAt } = project
  return { id, name, address, phase, posture, workingFolders, archived, createdAt, updatedAt }
}
