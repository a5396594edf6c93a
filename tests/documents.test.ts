/*
 * Opens example documents of several formats in the preview card, then a PDF in a dialog, and
 * checks what is drawn. The tests share one page, loaded once: each picks another document there
 * and the previous one makes way for it, so they run in order and leave the page usable for the
 * next. The selectors of the card go through `inCard`, which keeps them from matching the rest of
 * the page.
 */
import type { Browser, Page } from "puppeteer-core"
import { afterAll, beforeAll, expect, test } from "vitest"
import { buildExamples } from "#tools/build.ts"
import { openPages, visit } from "./harness/pages.ts"

let browser: Browser
let page: Page

beforeAll(async () => {
  await buildExamples()
  // Nothing listens there: the examples need no backend.
  ;({ browser, page } = await openPages({ backendPort: 9 }))
  await page.evaluateOnNewDocument(() => {
    // The script also runs in frames inside the page. One with an empty `sandbox` has an origin of
    // its own, where touching `localStorage` throws.
    if (window !== window.top) return
    localStorage.setItem("orvel_setup_completed:local-owner", "1")
    localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  })
  await visit(page, "/kit?partie=documents", "examples")
})
afterAll(() => browser?.close())

const show = (fileName: string) => page.locator(`::-p-text(${fileName})`).click()
const inCard = (selector: string) => `.card ${selector}`
/**
 * Counts at once, without waiting; a wait for the expected element has to come first.
 */
const count = async (selector: string) => (await page.$$(inCard(selector))).length
/**
 * `\s` covers no-break spaces too, so amounts such as `31 672,00 €` can be compared with plain
 * spaces.
 */
const text = (selector: string) =>
  page.$eval(inCard(selector), (element) => element.textContent.replaceAll(/\s+/g, " "))

test("a PDF shows its pages thirty at a time, and draws only those near the eyes", async () => {
  await show("Compte rendu n°24.pdf")
  await page.waitForSelector(inCard("[aria-label='Page 30']"))
  // Of 75 pages, 30 are shown, then 60, then all. The second button therefore offers 15, and the
  // line disappears after it.
  expect(await text(".bfp-state")).toBe("30 page(s) affichée(s) sur 75. Afficher les 30 pages suivantes")
  for (const label of ["Afficher les 30 pages suivantes", "Afficher les 15 pages suivantes"])
    await page.locator(inCard(`::-p-text(${label})`)).click()
  await page.waitForSelector(inCard("[aria-label='Page 75']"))
  expect(await count(".bfp-state")).toBe(0)

  await page.$eval(inCard("[aria-label='Page 75']"), (last) => last.scrollIntoView())
  await page.waitForSelector(inCard("[aria-label='Page 75'] canvas"))
  // Going to the end must also free the first page: its place stays in the list, but its canvas
  // goes.
  await page.waitForFunction(() => !document.querySelector(".card [aria-label='Page 1'] canvas"))
  expect(await count("canvas")).toBeLessThan(5)
  const hasInk = () =>
    page.$eval(inCard("[aria-label='Page 75'] canvas"), (element) => {
      const canvas = element as HTMLCanvasElement
      const { data } = canvas.getContext("2d")!.getImageData(0, 0, canvas.width, canvas.height)
      return data.some((value) => value < 100)
    })
  await expect.poll(hasInk).toBe(true)
})

test("a workbook shows its sheets, cut at five hundred rows", async () => {
  await show("DPGF gros œuvre.xlsx")
  await page.waitForSelector(inCard("tr:nth-child(500)"))
  // The wait above proves that row 500 exists, and this that none follows it.
  expect(await count("tr")).toBe(500)
  expect(await text(".bfp-trunc")).toBe("Aperçu limité aux 500 premières lignes.")
  await page.locator(inCard("[role=tab]:nth-child(2)")).click()
  await page.waitForSelector(inCard("::-p-text(DPGF — Bâtiment B)"))
  // The cells are read without anything between them: number, title, unit, quantity, price and
  // total, where 2140 × 14,80 € makes 31 672,00 €.
  expect(await text("tr:nth-child(4)")).toMatch(/^41\.2Terrassement en pleine massem³214014,80 €31 672,00 €/)
})

test("a Word document shows in a frame that can do nothing, without a way out", async () => {
  await show("CCTP lot 02 indice C.docx")
  const frame = await page.waitForSelector(inCard("iframe"))
  const { sandbox, content } = await frame!.evaluate((element) => ({
    sandbox: element.getAttribute("sandbox"),
    content: element.getAttribute("srcdoc")!,
  }))
  // An empty attribute applies every restriction, scripts included. A missing one would give
  // `null` and restrict nothing.
  expect(sandbox).toBe("")
  // The link keeps its words but loses its target, and the picture is held in the document itself,
  // so showing it requests nothing.
  expect(content).toContain("<a>l’espace de l’opération</a>")
  expect(content).toContain('<img src="data:image/jpeg;base64,')
})

test("slides, images and texts show; a damaged document says that it can't be", async () => {
  const shown = {
    "Point de mars.pptx": ".bfp-slide:nth-child(4)",
    "Façade sud.jpg": ".bfp-img",
    "Relevé du géomètre.txt": ".bfp-text",
    "Attestation.docx": "[role=alert]",
  }
  // The damaged document comes last, because its message is read after the loop, while it is still
  // shown.
  for (const [fileName, selector] of Object.entries(shown)) {
    await show(fileName)
    await page.waitForSelector(inCard(selector))
  }
  expect(await text("[role=alert]")).toBe(
    "Aperçu impossible pour ce document. Utilise « Télécharger » pour l'ouvrir dans son application.",
  )
})

test("a PDF opened over the page is read and closed from the keyboard", async () => {
  await page.locator("::-p-text(Ouvrir la visionneuse)").click()
  await page.waitForSelector("[role=dialog] canvas")
  await page.keyboard.press("PageDown")
  // The keys work only if the dialog has taken the focus, as nothing in it is clicked.
  await page.waitForFunction(() => document.querySelector("[role=dialog] .bfp-pdf")!.scrollTop > 200)
  await page.keyboard.press("Escape")
  await page.waitForSelector("[role=dialog]", { hidden: true })
})
