/*
 * Checks how an address leads to a route, and whose rights then decide. Faulty declarations are
 * given straight to `createFindRouter`, while the other tests go through a whole test service. The
 * tests on rights share `startJournal`, which creates two projects and puts one note in the first.
 * They lean on the order of its calls: the user can write until the `lecture` route is called, and
 * can only read afterwards.
 */
import { expect, test } from "vitest"
import { projectAccess } from "#backend/access/accessTable.ts"
import { families } from "#backend/families.ts"
import type { Family } from "#backend/family.ts"
import { recordTable } from "#backend/storage/recordTable.ts"
import { startTestService } from "#backend/testing/testService.ts"
import type { Ground } from "./answerCall.ts"
import { createFindRouter } from "./familyRouter.ts"
import { get, patch, post, type Route } from "./route.ts"

const reserves = recordTable<{ text: string }>("reserve")

function reservesFamily(...routes: Route[]): Family {
  return { name: "reserves", paths: ["/api/reserves"], schema: [reserves], routes: async () => ({ routes }) }
}

// Each name is also the text expected in the error. In turn: a parameter with neither `owner` nor
// `project`, an address outside the family's `/api/reserves`, and an `owner` whose table is
// "reserve" while the parameter is called `:id`.
test.each<[string, Route]>([
  ["whose rights decide", get("/api/reserves/:reserve", { answer() {} })],
  ["not among the paths", get("/api/plans", { answer() {} })],
  ["names no reserve", get("/api/reserves/:id", { owner: reserves, answer() {} })],
])("a route that would go wrong is refused at once: %s", async (reason, route) => {
  // An empty ground will do, because the refusal comes before any call is answered.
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
  // The parameter arrives decoded: `%C3%A9` is the UTF-8 form of "é".
  expect((await call("GET", "/api/reserves/r%C3%A91")).body).toEqual({ reserve: "ré1" })
})

/** A project whose notes the user may only read, and one where everything is open. */
async function startJournal() {
  const notes = recordTable<{ text: string }>("note")
  const journal: Family = {
    name: "journal",
    paths: ["/api/journal", "/api/operation/*/journal"],
    schema: [notes],
    routes: async () => ({
      routes: [
        post("/api/operation/:operation/journal/notes", {
          // The note is stored with its project, which later decides the rights on it.
          answer: ({ records, project }) => records.create(notes, { text: "" }, { project: project.id }),
        }),
        patch("/api/operation/:operation/journal/notes/:note", {
          owner: notes,
          answer: ({ records, owner }) => records.update(notes, owner.id, { text: "lue" }),
        }),
        patch("/api/journal/notes/:note", {
          owner: notes,
          answer: ({ records, owner }) => records.update(notes, owner.id, { text: "lue" }),
        }),
        post("/api/operation/:operation/journal/lecture", {
          // Leaves the user with reading alone on the journal, for this project.
          answer({ records, user, project }) {
            const modules = { journal: "lecture", planning: "edition" } as const
            const access = { userId: user.id, modules, permissions: [] }
            records.create(projectAccess, access, { project: project.id })
          },
        }),
      ],
    }),
  }
  // The real families are needed too: one of them answers the creation of projects.
  const { call } = await startTestService({ families: [...families, journal] })
  const [one, other] = await Promise.all(
    ["Halle", "Gymnase"].map(async (name) => (await call("POST", "/api/moex/projects", { name })).body.id),
  )
  const note = (await call("POST", `/api/operation/${one}/journal/notes`)).body.id
  return { call, one, other, note }
}

test("a record is changed with the rights on its own project, however the address is written", async () => {
  const { call, one, note } = await startJournal()
  // The first address names no project, so the note's own decides. In the second, `%6F` is the
  // letter "o": the module must be found all the same.
  const changes = [`/api/journal/notes/${note}`, `/api/operation/${one}/j%6Furnal/notes/${note}`]
  for (const path of changes) expect((await call("PATCH", path)).body.text).toBe("lue")
  await call("POST", `/api/operation/${one}/journal/lecture`)
  for (const path of changes) expect((await call("PATCH", path)).body.code).toBe("LECTURE_SEULE")
  expect((await call("PATCH", "/api/journal/notes/inconnue")).status).toBe(404)
})

// The rights are open on both projects, so the 404 comes from the note's place and not from a lack
// of rights. The same note under its own project answers 200.
test("another project does not lead to a record", async () => {
  const { call, one, other, note } = await startJournal()
  expect((await call("PATCH", `/api/operation/${other}/journal/notes/${note}`)).status).toBe(404)
  expect((await call("PATCH", `/api/operation/${one}/journal/notes/${note}`)).status).toBe(200)
})
