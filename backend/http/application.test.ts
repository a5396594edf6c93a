/*
 * Tries the HTTP layer from end to end, through a small family of notes made for these tests. Its
 * routes cover the ways to answer: at once, after a wait, with a file received and with a file
 * sent back. Each test that uses them starts its own service, so the notes of one never show in
 * another. The full disk is the exception: it is provoked in a bare SQLite database and given
 * straight to `explain`.
 */
import { readdirSync } from "node:fs"
import { join } from "node:path"
import { DatabaseSync } from "node:sqlite"
import { expect, test, vi } from "vitest"
import { z } from "zod"
import type { Family } from "#backend/family.ts"
import type { StoredFile } from "#backend/storage/fileStore.ts"
import { recordTable } from "#backend/storage/recordTable.ts"
import { startTestService } from "#backend/testing/testService.ts"
import { formFile } from "./bodyFields.ts"
import { explain, Refusal } from "./refusal.ts"
import { get, post, type Route } from "./route.ts"
import { sendFile } from "./sendFile.ts"

const notes = recordTable<{ text: string; file?: StoredFile }>("note")

const routes: Route[] = [
  get("/api/notes", { answer: ({ records }) => records.list(notes).map(({ text }) => text) }),
  post("/api/notes", {
    body: z.object({ text: z.string().min(1, "Écrivez quelque chose."), place: z.string().optional() }),
    answer({ records, body }) {
      const { id } = records.create(notes, body)
      // Both errors come after the record is created, so an empty list afterwards proves that the
      // write was undone.
      if (body.text === "en double") throw new Refusal(409, "Cette note existe déjà.")
      if (body.text === "fautive") throw new TypeError("an inside detail")
      return { id }
    },
  }),
  post("/api/notes/later", {
    body: z.object({ text: z.string() }),
    async answerLater({ records, body }) {
      // The pause leaves time for a second call to arrive before the first has written.
      await new Promise((resolve) => setTimeout(resolve, 10))
      return { id: records.create(notes, body).id }
    },
  }),
  post("/api/notes/file", {
    body: z.object({ text: z.string(), file: formFile }),
    maxBytes: 2_000,
    answer: ({ records, body }) => ({ id: records.create(notes, body).id }),
  }),
  get("/api/notes/:note/file", {
    owner: notes,
    answer: ({ owner, files }) => sendFile(files.open(owner.file!), { "x-orvel-pages": "3" }),
  }),
]

const family: Family = {
  name: "notes",
  paths: ["/api/notes"],
  schema: [notes],
  routes: async () => ({ routes }),
}

const startNotes = () => startTestService({ families: [family] })

test("a refused or failed call undoes what it wrote, and says so in one French sentence", async () => {
  const { call } = await startNotes()
  // Keeps the expected error out of the test output and counts it: the refusal is not logged, the
  // unforeseen `TypeError` is.
  const logged = vi.spyOn(console, "error").mockReturnValue()
  expect((await call("POST", "/api/notes", { text: "en double" })).body).toEqual({
    error: "Cette note existe déjà.",
    message: "Cette note existe déjà.",
    code: "CONFLIT",
  })
  const failed = await call("POST", "/api/notes", { text: "fautive" })
  // The message tells the user that nothing was lost, without the inside detail of the error.
  expect([failed.status, failed.body.error]).toEqual([500, expect.stringContaining("Rien n’a été perdu")])
  expect(logged).toHaveBeenCalledOnce()
  expect((await call("GET", "/api/notes")).body).toEqual([])
})

test("a body of the wrong shape is refused field by field", async () => {
  const { call } = await startNotes()
  // Both fields are wrong: an empty `text` and a number for `place`. The first message becomes the
  // sentence shown, and `details` names the two fields.
  const { status, body } = await call("POST", "/api/notes", { text: "", place: 3 })
  expect([status, body.error]).toEqual([422, "Écrivez quelque chose."])
  expect(body.details.map(({ path }: { path: string[] }) => path)).toEqual([["text"], ["place"]])
  // The schema gives no sentence of its own for `place`, so a general French one must stand in.
  const unexplained = await call("POST", "/api/notes", { text: "x", place: 3 })
  expect(unexplained.body.error).toMatch(/^La demande n’a pas pu/)
})

test("JSON is read under any content type", async () => {
  const { call } = await startNotes()
  await call("POST", "/api/notes", { text: "simple" }, { "content-type": "text/plain" })
  expect((await call("GET", "/api/notes")).body).toEqual(["simple"])
})

// Run for both kinds of route, since `answer` and `answerLater` reach the key by different paths.
test.each(["/api/notes", "/api/notes/later"])("%s repeated with its key creates once", async (path) => {
  const { call } = await startNotes()
  const body = { text: "une fois", clientKey: "cle-1" }
  // Two calls overlap and a third comes after them: all three must give the same id, and the late
  // one is marked with `rejeu`.
  const [first, overlapping] = await Promise.all([call("POST", path, body), call("POST", path, body)])
  const repeated = await call("POST", path, body)
  expect(overlapping.body.id).toBe(first.body.id)
  expect(repeated.body).toEqual({ id: first.body.id, rejeu: true })
  await call("POST", path, { ...body, clientKey: "cle-2" })
  // One note for "cle-1", however often it was sent, and one for "cle-2": the key tells creations
  // apart, not the text.
  expect((await call("GET", "/api/notes")).body).toHaveLength(2)
})

// The first call fails after its write; had its key been kept, the corrected note would be taken
// for a repeat.
test("a refused creation may be tried again with the same key", async () => {
  const { call } = await startNotes()
  await call("POST", "/api/notes", { text: "en double", clientKey: "cle" })
  expect((await call("POST", "/api/notes", { text: "corrigée", clientKey: "cle" })).status).toBe(200)
})

test("a file sent in a form comes back under its name, with the headers that pages read", async () => {
  const { call } = await startNotes()
  const form = new FormData()
  form.set("text", "plan")
  // The name has an apostrophe that a header cannot carry as it is, hence the decoding below.
  form.set("file", new File(["contenu"], "Plan d’étage (été).pdf", { type: "application/pdf" }))
  const { id } = (await call("POST", "/api/notes/file", form)).body
  const { headers, body } = await call("GET", `/api/notes/${id}/file`)
  expect(String(body)).toBe("contenu")
  expect(headers.get("content-type")).toBe("application/pdf")
  expect(decodeURIComponent(headers.get("x-orvel-fichier")!)).toBe("Plan d’étage (été).pdf")
  // A page of another origin can read these headers only if they are listed here.
  const exposed = headers.get("access-control-expose-headers")!.split(", ")
  expect(exposed).toEqual(expect.arrayContaining(["x-orvel-fichier", "x-orvel-pages", "content-disposition"]))
})

test("a form that stops short is refused, and leaves the service whole", async () => {
  const { call, folder } = await startNotes()
  // Serves to obtain a well-formed boundary. The body built from it has one part begun and no
  // closing boundary.
  const response = new Response(new FormData())
  const boundary = /boundary=(.*)/.exec(response.headers.get("content-type")!)![1]
  const start = `--${boundary}\r\ncontent-disposition: form-data; name="file"; filename="a.pdf"\r\n\r\nabc`
  const headers = { "content-type": `multipart/form-data; boundary=${boundary}` }
  expect((await call("POST", "/api/notes/file", new Blob([start]), headers)).status).toBe(422)
  // The file was being saved while the form was read, so the unfinished draft must be gone.
  expect(readdirSync(join(folder, "storage", "drafts"))).toEqual([])
})

test("a full disk is told as such", () => {
  vi.spyOn(console, "error").mockReturnValue()
  const database = new DatabaseSync(":memory:")
  // Two pages hold the schema and the start of the table; 100,000 characters need about 25 pages
  // of 4,096 bytes, so the insertion fails as on a full disk.
  database.exec("CREATE TABLE note (text TEXT); PRAGMA max_page_count = 2")
  let full: unknown
  try {
    database.prepare("INSERT INTO note VALUES (?)").run("a".repeat(100_000))
  } catch (error) {
    full = error
  }
  expect(explain(full)).toMatchObject({ status: 500 })
  return expect(explain(full).json()).resolves.toMatchObject({ error: expect.stringContaining("est plein") })
})

test("our page may ask before it writes, another may not", async () => {
  const { call } = await startNotes()
  // The cast is there because `call` does not list OPTIONS among its methods.
  const ask = (origin: string) => call("OPTIONS" as "GET", "/api/notes", undefined, { origin })
  const { status, headers } = await ask("file://")
  expect([status, headers.get("access-control-allow-origin")]).toEqual([204, "file://"])
  expect(headers.get("access-control-allow-headers")).toBe("authorization, content-type")
  expect(headers.get("access-control-allow-methods")).toMatch(/PUT, PATCH, DELETE/)
  // Browsers send the word "null" for a page without an origin of its own, such as a sandboxed
  // frame.
  const refused = await ask("null")
  expect([refused.status, refused.headers.get("access-control-allow-origin")]).toEqual([403, null])
})

test("a body above the limit is refused before it is read", async () => {
  const { call } = await startNotes()
  // The real body is a dozen bytes; the declared 2,001 alone exceeds the route's 2,000, which
  // shows that the header is enough to refuse.
  const sent = await call("POST", "/api/notes/file", { text: "x" }, { "content-length": "2001" })
  expect(sent.status).toBe(413)
})
