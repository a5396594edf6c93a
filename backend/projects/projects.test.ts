/*
 * Exercises the project, operation and board routes together through a test service. One project
 * is followed from its creation to its sheet, its archiving and its return; the other tests cover
 * working folders, paging, unknown paths, deletion and the list of companies. Each test starts its
 * own service, so the counts start from nothing. Results are read back through the routes, except
 * after a deletion, where the tables themselves are examined.
 */
import { join } from "node:path"
import { DatabaseSync } from "node:sqlite"
import { expect, test, vi } from "vitest"
import { families } from "#backend/families.ts"
import type { Family } from "#backend/family.ts"
import { post } from "#backend/http/route.ts"
import { startTestService } from "#backend/testing/testService.ts"

const SHEET = { nom: "Halle des sports", localisation: "Saumur (49)", typologie: "EQUIPEMENT_PUBLIC" }

test("a project keeps one identifier through its creation, its site sheet and its archiving", async () => {
  const { call } = await startTestService()
  const { body: created } = await call("POST", "/api/moex/projects", { name: "  Halle  " })
  expect(created).toMatchObject({ name: "Halle", workingFolders: [], archived: false })
  // Without its sheet the project is not listed as an operation yet.
  expect((await call("GET", "/api/operation")).body.operations).toEqual([])

  const filled = await call("POST", "/api/operation", { projetId: created.id, operation: SHEET })
  expect(filled.body.operation).toMatchObject({ id: created.id, ...SHEET })
  await call("POST", `/api/operation/${created.id}/lots`, { num: "02", designation: "Gros œuvre" })
  const { operations, pagination } = (await call("GET", "/api/operation?page=1&limit=100")).body
  expect(operations).toMatchObject([{ id: created.id, _count: { lots: 1 } }])
  expect(pagination).toEqual({ total: 1, hasMore: false })
  // The sheet is already there, so sending it again is a conflict, even with the same values.
  expect((await call("POST", "/api/operation", { projetId: created.id, operation: SHEET })).status).toBe(409)

  await call("PATCH", `/api/moex/projects/${created.id}`, { archived: true })
  expect((await call("GET", "/api/moex/projects")).body).toEqual([])
  expect((await call("GET", "/api/operation")).body.operations).toEqual([])
  expect((await call("GET", "/api/moex/projects?archived=1")).body).toMatchObject([{ id: created.id }])
  // An archived project leaves the default lists but can still be read by its identifier.
  expect((await call("GET", `/api/operation/${created.id}`)).body.mesDroits.archive).toBe(true)
  const refused = await call("POST", `/api/operation/${created.id}/lots`, {
    num: "03",
    designation: "Toiture",
  })
  // The code is checked besides the status, because a 403 can also come from a missing permission.
  expect([refused.status, refused.body.code]).toEqual([403, "LECTURE_SEULE"])

  // Restoring must work although the project is archived, and the sheet must have survived: the
  // operation is listed again without being filled in anew.
  await call("PATCH", `/api/moex/projects/${created.id}`, { archived: false })
  expect((await call("GET", "/api/operation")).body.operations).toHaveLength(1)
})

test("working folders come back exactly as stored, ten at most", async () => {
  const { call } = await startTestService()
  const { id } = (await call("POST", "/api/moex/projects", { name: "Halle" })).body
  // The trailing space, the backslashes and the accents all matter: a path that was trimmed or
  // normalised could name another folder.
  const workingFolders = ["C:\\Chantiers\\Été 2026 ", "/Users/x/Chantier é"]
  await call("PATCH", `/api/moex/projects/${id}`, { workingFolders })
  expect((await call("GET", `/api/moex/projects/${id}`)).body.workingFolders).toEqual(workingFolders)

  const eleven = Array.from({ length: 11 }, (_, index) => `/dossier ${index}`)
  const refused = await call("PATCH", `/api/moex/projects/${id}`, { workingFolders: eleven })
  expect(refused.status).toBe(422)
  expect(refused.body.error).toBe("Un projet a dix dossiers de travail au plus.")
  // The refused change must leave the earlier folders untouched.
  expect((await call("GET", `/api/moex/projects/${id}`)).body.workingFolders).toEqual(workingFolders)
})

test("lists tell when there is more, and give everything when no page is asked for", async () => {
  const { call } = await startTestService()
  // Each operation posted without a projetId creates its own project, so this one loop fills both
  // lists.
  for (let index = 0; index < 5; index++) await call("POST", "/api/operation", { operation: SHEET })
  const pages = []
  for (const offset of [0, 2, 4]) {
    const { headers, body } = await call("GET", `/api/moex/projects?limit=2&offset=${offset}`)
    pages.push([body.length, headers.get("x-has-more")])
    // A page of another origin can read this header only when the answer exposes it by name.
    expect(headers.get("access-control-expose-headers")).toContain("x-has-more")
  }
  // The last page holds the fifth project alone: 4 + 1 < 5 is false, so nothing more is announced.
  expect(pages).toEqual([
    [2, "true"],
    [2, "true"],
    [1, "false"],
  ])
  expect((await call("GET", "/api/moex/projects")).body).toHaveLength(5)
  // Page 2 holds the fourth and fifth operations, and 2 × 3 already passes the total of 5.
  const { operations, pagination } = (await call("GET", "/api/operation?page=2&limit=3")).body
  expect([operations.length, pagination]).toEqual([2, { total: 5, hasMore: false }])
})

test("an unknown project is a 404 with a sentence", async () => {
  const { call } = await startTestService()
  // The last path matches no route at all, yet must answer in the same shape as an unknown record.
  for (const [method, path] of [
    ["GET", "/api/moex/projects/inconnu"],
    ["PATCH", "/api/moex/projects/inconnu"],
    ["DELETE", "/api/moex/projects/inconnu"],
    ["GET", "/api/operation/inconnu"],
    ["GET", "/api/nulle-part"],
  ] as const) {
    // PATCH gets a valid change, so that a refusal of the body cannot take the place of the 404.
    const { status, body } = await call(method, path, method === "PATCH" ? { archived: true } : undefined)
    // A space is enough to tell a sentence from a bare code or a single word.
    expect([status, body.error]).toEqual([404, expect.stringMatching(/ /)])
  }
})

test("deleting a project takes all that belongs to it, once nothing works on it any more", async () => {
  // The job started below lasts until the test calls resolve, which keeps the project busy for as
  // long as needed.
  const { promise, resolve } = Promise.withResolvers()
  // An additional family whose only route starts a job tied to the project in its path.
  const work: Family = {
    name: "work",
    paths: ["/api/operation/*/travail"],
    routes: async () => ({
      routes: [
        post("/api/operation/:operation/travail", {
          answer({ jobs, user, project }) {
            // The promise is neither awaited nor returned, so the request is answered while the
            // job still runs.
            jobs.start({ tenant: user.tenant, name: "work", project: project.id }, () => promise)
          },
        }),
      ],
    }),
  }
  const { call, folder } = await startTestService({ families: [...families, work] })
  const ids: string[] = []
  // Two projects with a lot each: one is deleted, the other shows that its neighbour lost nothing.
  for (let index = 0; index < 2; index++) {
    const { id } = (await call("POST", "/api/operation", { operation: SHEET })).body.operation
    await call("POST", `/api/operation/${id}/lots`, { num: "1", designation: "Toiture", clientKey: "cle" })
    ids.push(id)
  }
  await call("POST", `/api/operation/${ids[0]}/travail`)
  const refused = await call("DELETE", `/api/moex/projects/${ids[0]}`)
  expect([refused.status, refused.body.error]).toEqual([
    409,
    expect.stringContaining("rien n’a été supprimé"),
  ])
  resolve(null)
  // The end of the job may be noticed slightly after resolve, so the deletion is tried again until
  // it is accepted.
  await vi.waitFor(async () =>
    expect((await call("DELETE", `/api/moex/projects/${ids[0]}`)).status).toBe(200),
  )

  const database = new DatabaseSync(join(folder, "orvel.db"), { readOnly: true })
  const projectsIn = (table: string) => database.prepare(`SELECT project FROM ${table}`).all()
  // A single row per table, that of the second project, proves both that the first left nothing
  // and that the second was spared.
  for (const table of ["project", "lot", "creation"]) expect(projectsIn(table)).toEqual([{ project: ids[1] }])
  database.close()
})

test("a company is listed once, with its projects at work", async () => {
  const { call } = await startTestService()
  const sites = []
  for (let index = 0; index < 3; index++)
    sites.push((await call("POST", "/api/operation", { operation: SHEET })).body.operation.id)
  // Bâtisseurs du Val has three lots on two sites, so it must count 2 and not 3. The lot without a
  // company adds no entry, and Sols 37 works only on the site that is archived below.
  for (const [site, entrepriseNom] of [
    [0, "Toitures Rabelais"],
    [0, "Bâtisseurs du Val"],
    [0, "Bâtisseurs du Val"],
    [1, "Bâtisseurs du Val"],
    [1, null],
    [1, "Électricité Touraine"],
    [2, "Sols 37"],
  ] as const)
    await call("POST", `/api/operation/${sites[site]}/lots`, { num: "01", designation: "Lot", entrepriseNom })
  await call("PATCH", `/api/moex/projects/${sites[2]}`, { archived: true })
  // The order is checked too: É sorts among the E's in French, whereas a plain comparison of
  // characters would put it last.
  expect((await call("GET", "/api/board/entreprises")).body.items).toMatchObject([
    { nom: "Bâtisseurs du Val", operationsCount: 2 },
    { nom: "Électricité Touraine", operationsCount: 1 },
    { nom: "Toitures Rabelais", operationsCount: 1 },
  ])
})
