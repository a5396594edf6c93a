/*
 * Prints small HTML files with a real browser and reads the PDFs back to check their text and
 * paper sizes. The helper writes a page into a temporary folder shared by the tests, prints it
 * through the public function, then takes sizes from pdf-lib and text from pdf.js. Tests can share
 * one warm browser, which is ended before the folder is removed.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { PDFDocument } from "pdf-lib"
import { getDocument } from "pdfjs-dist/legacy/build/pdf.mjs"
import { afterAll, beforeAll, expect, test, vi } from "vitest"
import type { PdfOptions } from "../desktopRuntime.ts"
import { endPrintingBrowser, printHtmlFileToPdf } from "./index.ts"
import { borrowPage } from "./printingBrowser.ts"

let folder: string
beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), "orvel-pdf-"))
})
afterAll(async () => {
  // Not left to the idle timer: it is unref'd, so the process may exit before it fires.
  await endPrintingBrowser()
  rmSync(folder, { recursive: true })
})

const OPTIONS: PdfOptions = {
  landscape: false,
  pageSize: "A4",
  preferDocumentPageSize: false,
  printBackground: true,
  marginsInInches: { top: 0.7, bottom: 0.7, left: 0.5, right: 0.5 },
  headerTemplate: `<div style="font-size:8px">Chantier des Lilas</div>`,
  footerTemplate: `<div style="font-size:8px">Page <span class="pageNumber"></span> / <span class="totalPages"></span></div>`,
}

/**
 * Spread over `OPTIONS`, these explicit undefined values replace both templates, which turns
 * header and footer off and leaves only the body's text.
 */
const PLAIN = { headerTemplate: undefined, footerTemplate: undefined }

async function print(name: string, html: string, options: Partial<PdfOptions> = {}) {
  const file = join(folder, name)
  writeFileSync(file, html)
  const pdf = await printHtmlFileToPdf(file, { ...OPTIONS, ...options })
  const sizes = (await PDFDocument.load(pdf)).getPages().map((page) => page.getSize())
  // Printing returns a `Buffer`, which pdf.js refuses; this copies it into a plain `Uint8Array`.
  const document = await getDocument({ data: new Uint8Array(pdf), verbosity: 0 }).promise
  const texts = await Promise.all(
    sizes.map(async (_, index) => {
      // pdf.js counts pages from 1.
      const { items } = await (await document.getPage(index + 1)).getTextContent()
      return items.map((item) => ("str" in item ? item.str : "")).join("")
    }),
  )
  // A PDF point is 1/72 inch: a width of 595 points gives 595 / 72 × 25.4 ≈ 209.9, rounded to 210.
  return {
    texts,
    millimetres: sizes.map(({ width, height }) =>
      [width, height].map((points) => Math.round((points / 72) * 25.4)),
    ),
  }
}

test("prints every page with its header and its number, and neither script nor other file", async () => {
  const refused = vi.spyOn(console, "warn").mockReturnValue()
  writeFileSync(join(folder, "secret.html"), "SECRET")
  // The `#` in the name would start a fragment if it weren't escaped. The guard's address and the
  // navigated one both come from `pathToFileURL`, so they match.
  const { texts, millimetres } = await print(
    "compte rendu n°1 #2.html",
    `<p style="break-after:page">Premier</p><p>Second</p><iframe src="secret.html"></iframe>
     <script>document.body.append("SCRIPT")</script>`,
  )
  expect(texts).toEqual(["PremierChantier des LilasPage 1 / 2", "SecondChantier des LilasPage 2 / 2"])
  expect(refused).toHaveBeenCalledOnce()
  expect(millimetres[0]).toEqual([210, 297])
})

test("keeps the document’s own page sizes when asked, else its own", async () => {
  // The options say A4 upright, but the sheet's own rules win: the paragraph stays on A4 and the
  // `div` moves to a named A3 landscape page, 420 by 297.
  const html = `<style>@page { size: A4 } @page plan { size: A3 landscape } div { page: plan }</style><p>Texte</p><div>Plan</div>`
  const [mixed, plain] = await Promise.all([
    print("mixte.html", html, { preferDocumentPageSize: true }),
    print("simple.html", "<p>Plan</p>", { pageSize: "A3", landscape: true }),
  ])
  expect(mixed.millimetres).toEqual([
    [210, 297],
    [420, 297],
  ])
  expect(plain.millimetres).toEqual([[420, 297]])
})

test("fails with a clear text when the file is missing", async () => {
  await expect(printHtmlFileToPdf(join(folder, "absent.html"), OPTIONS)).rejects.toThrow(
    "Le document n’a pas pu être ouvert",
  )
})

test("gives each document a page, whether they come at once, one after the other or after a crash", async () => {
  const names = ["un", "deux", "trois"]
  // `Promise.all` keeps the order of the names whichever print ends first, so a mixed-up page
  // would show as a wrong text.
  const printAll = () =>
    Promise.all(names.map(async (name) => (await print(`${name}.html`, name, PLAIN)).texts.join()))
  expect(await printAll()).toEqual(names)

  // Takes one of the pages that the first round gave back, if the browser is still warm.
  const { page, giveBack } = await borrowPage()
  const crashed = new Promise<void>((resolve) => page.on("Inspector.targetCrashed", () => resolve()))
  page.tell("Page.crash")
  await crashed
  // The crash has already removed the page from the pool, so giving it back doesn't mark it free,
  // and the next round can't be lent a dead page.
  giveBack()
  expect(await printAll()).toEqual(names)
})
