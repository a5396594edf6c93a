/*
 * Runs the print jobs against a fake runtime, but with real files in a temporary folder and the
 * real file guard. The tests look at a job's file while its document is being opened, then check
 * that the file, the permission to read it and the open document are gone. Failed, empty and
 * refused jobs are held to the same empty folder or to having opened nothing.
 */
import { readdirSync, readFileSync, statSync } from "node:fs"
import { pathToFileURL } from "node:url"
import { expect, it } from "vitest"
import { createFakeRuntime, type FakeAnswers } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "../testing/temporaryFolder.ts"
import { creerGardeFichiers } from "../windows/fileGuard.ts"
import { crPrintPdf, imprimerPages } from "./printJobs.ts"

const PAGES = { titre: "Plan", pages: [{ src: "data:image/png;base64,iVBORw0KGgo=", paysage: true }] }

/**
 * Gives a test its own folder, runtime and guard. The guard's root lies elsewhere, so a temporary
 * file becomes readable through the job's permission and not through its place.
 */
function printer(answers: Partial<FakeAnswers> = {}) {
  const temporary = temporaryFolder()
  const runtime = createFakeRuntime({ folders: { temporary }, answers })
  const fileGuard = creerGardeFichiers({ racine: "/orvel/interface" })
  const isReadable = (file: string) => fileGuard.autorise(pathToFileURL(file).href)
  return { temporary, runtime, fileGuard, isReadable }
}

it("prints each document from a private file, readable for the time of its job", async () => {
  const { temporary, runtime, fileGuard, isReadable } = printer()
  const seen: { text: string; mode: number; readable: boolean }[] = []
  // The file exists only during the job, so its text, mode and readability have to be noted at the
  // moment of opening. The PDF is made of the file's own bytes, which shows which file a job
  // printed.
  const openDocument = async (file: string) => {
    seen.push({
      text: readFileSync(file, "utf8"),
      mode: statSync(file).mode & 0o777,
      readable: isReadable(file),
    })
    // Still goes through the fake runtime, whose list of opened documents is checked at the end.
    const document = await runtime.openDocument(file)
    return { ...document, toPdf: async () => readFileSync(file) }
  }
  // The jobs are started together, without waiting for the first: their files must not collide,
  // nor their results be exchanged.
  const jobs = ["<p>CR 1</p>", "<p>CR 2</p>"].map((html) =>
    crPrintPdf({ runtime: { ...runtime, openDocument }, fileGuard }, html),
  )

  const printed = (await Promise.all(jobs)).map((pdf) => Buffer.from(pdf, "base64").toString())
  expect(printed).toEqual(["<p>CR 1</p>", "<p>CR 2</p>"])
  // The two entries are alike, so it doesn't matter which job opens its document first.
  expect(seen.map(({ mode, readable }) => ({ mode, readable }))).toEqual([
    { mode: 0o600, readable: true },
    { mode: 0o600, readable: true },
  ])
  expect(readdirSync(temporary)).toEqual([])
  // Each pair says that the file is no longer readable and that the document was closed.
  expect(runtime.openedDocuments.map(({ file, closed }) => [isReadable(file), closed])).toEqual([
    [false, true],
    [false, true],
  ])
})

it("leaves nothing behind when the page doesn't open", async () => {
  const { temporary, runtime, fileGuard } = printer()
  // Fails once the file is written and permitted but before there is a document to close, the
  // middle of the clean-up's path.
  const openDocument = () => Promise.reject(new Error("page perdue"))
  const job = crPrintPdf({ runtime: { ...runtime, openDocument }, fileGuard }, "<p>CR</p>")
  await expect(job).rejects.toThrow("page perdue")
  expect(readdirSync(temporary)).toEqual([])
})

// Anything but a non-empty string is answered before a file is made.
it.each([undefined, "", 4])("prints nothing for %j", async (html) => {
  const { runtime, fileGuard } = printer()
  expect(await crPrintPdf({ runtime, fileGuard }, html)).toBe("")
  expect(runtime.openedDocuments).toEqual([])
})

// A reason given by the print dialog is passed on as it is, while a lack of printers and an
// invalid request get reasons of the job's own.
it.each([
  { name: "printed", answers: {}, request: PAGES, answer: { ok: true, raison: null } },
  {
    name: "cancelled",
    answers: { print: { printed: false, reason: "cancelled" } },
    request: PAGES,
    answer: { ok: false, raison: "cancelled" },
  },
  {
    name: "without a printer",
    answers: { printers: [] },
    request: PAGES,
    answer: { ok: false, raison: "AUCUNE_IMPRIMANTE" },
  },
  { name: "invalid", answers: {}, request: { pages: [] }, answer: { ok: false, raison: "pages invalides" } },
])("answers for page images $name", async ({ answers, request, answer }) => {
  const { temporary, runtime, fileGuard } = printer(answers)
  expect(await imprimerPages({ runtime, fileGuard }, request)).toEqual(answer)
  expect(readdirSync(temporary)).toEqual([])
})
