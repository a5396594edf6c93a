import { expect, test } from "vitest"
import { accessFamily } from "#backend/access/family.ts"
import type { Family } from "#backend/family.ts"
import { projectsFamily } from "#backend/projects/family.ts"
import { settingsFamily } from "#backend/settings/family.ts"
import { recordTable } from "#backend/storage/recordTable.ts"
import { startTestService } from "#backend/testing/testService.ts"
import type { Ground } from "./answerCall.ts"
import { createFindRouter } from "./familyRouter.ts"
import { get, patch, post, type Route } from "./route.ts"

const reserves = recordTable<{ text: string }>("reserve")

function reservesFamily(...routes: Route[]): Family {
  return { name: "reserves", paths: ["/api/reserves"], schema: [reserves], routes: async () => ({ routes }) }
}

test.each<[string, Route]>([
  ["whose rights decide", get("/api/reserves/:reserve", { answer() {} })],
  ["not among the paths", get("/api/plans", { answer() {} })],
])("a route that would go wrong is refused at once: %s", async (reason, route) => {
  const findRouter = createFindRouter([reservesFamily(route)], {} as Ground)
  await expect(findRouter("/api/reserves/1")).rejects.toThrow(reason)
})

test("a word in an address wins over a parameter, in whatever order they were declared", async () => {
  const { call } = await startTestService({
    families: [
      reservesFamily(
        get("/api/reserves/:reserve", { project: null, answer: ({ params }) => params }),
        get("/api/reserves/statistiques", { project: null, answer: () => ({ total: 0 }) }),
      ),
    ],
  })
  expect((await call("GET", "/api/reserves/statistiques")).body).toEqual({ total: 0 })
  expect((await call("GET", "/api/reserves/r%C3%A91")).body).toEqual({ reserve: "ré1" })
})

test("a record is changed with the rights on its own project", async () => {
  const { call } = await startTestService({
    families: [
      accessFamily,
      projectsFamily,
      settingsFamily,
      reservesFamily(
        post("/api/reserves", {
          project: null,
          answer({ records, request }) {
            const project = new URL(request.url).searchParams.get("projet")
            return { id: records.create(reserves, { text: "rayure" }, { project }).id }
          },
        }),
        patch("/api/reserves/:reserve", {
          owner: reserves,
          answer: ({ records, owner }) => records.update(reserves, owner.id, { text: `${owner.text} !` }),
        }),
      ),
    ],
  })
  const project = (await call("POST", "/api/moex/projects", { name: "Halle" })).body.id
  const { id } = (await call("POST", `/api/reserves?projet=${project}`)).body
  expect((await call("PATCH", `/api/reserves/${id}`)).body.text).toBe("rayure !")
  await call("PATCH", `/api/moex/projects/${project}`, { archived: true })
  expect((await call("PATCH", `/api/reserves/${id}`)).body.code).toBe("LECTURE_SEULE")
  expect((await call("PATCH", "/api/reserves/inconnue")).status).toBe(404)
})
