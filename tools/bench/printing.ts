/*
 * Times the whole way from the HTML of a site report to its PDF, against the printing alone of the
 * same report already open. The report is generated once, then given as text to the whole way and
 * as a file to the bare one. An untimed print first checks the number of pages, then 21 rounds
 * each give a ratio, and the median is kept.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { createChromiumRuntime } from "#runtime/chromium/index.ts"
import { endPrintingBrowser } from "#runtime/printing/index.ts"
import { openPrintableDocument } from "#runtime/printing/printableDocument.ts"
import { crPrintPdf } from "#shell/printing/printJobs.ts"
import { optionsImpression } from "#shell/printing/pvPagination.ts"

const PAGES = 10
const ROUNDS = 21

/** The desktop process's whole way from HTML to PDF, against the printing call alone on the same page, just opened. */
export async function measure(): Promise<{ name: string; ratio: number; target: number }[]> {
  const folder = mkdtempSync(join(tmpdir(), "orvel-bench-"))
  const runtime = await createChromiumRuntime({ headless: true, folders: { temporary: folder } })
  const html = siteReport()
  const file = join(folder, "compte rendu.html")
  writeFileSync(file, html)
  // Computed once, outside the rounds, so that its cost doesn't count on the bare side.
  const options = optionsImpression(html)
  const fileGuard = { permettre: () => () => undefined }
  try {
    // Latin-1 turns each byte into one character, which lets a pattern search the binary content.
    const pdf = Buffer.from(await crPrintPdf({ runtime, fileGuard }, html), "base64").toString("latin1")
    // The `\b` leaves out `/Pages`, the node that groups the pages. With no match, `pages` is
    // undefined and the check below throws.
    const pages = pdf.match(/\/Type\s*\/Page\b/g)?.length
    if (pages !== PAGES) throw new Error(`The document has ${pages} pages, not ${PAGES}.`)

    const ratios: number[] = []
    for (let round = 0; round < ROUNDS; round++) {
      const whole = await time(() => crPrintPdf({ runtime, fileGuard }, html))
      // Opening and closing the document stay outside `time`: the bare side counts `toPdf` alone.
      const open = await openPrintableDocument(file, { allows: () => true, refused: () => undefined })
      ratios.push(whole / (await time(() => open.toPdf(options))))
      open.close()
    }
    // Index 10, the eleventh of 21 sorted ratios.
    const ratio = ratios.toSorted((left, right) => left - right)[Math.floor(ROUNDS / 2)]!
    return [{ name: "PDF d’un compte rendu de dix pages / son impression nue", ratio, target: 1.3 }]
  } finally {
    // Comes before the removal of the folder, which the runtime was given for its temporary files.
    await endPrintingBrowser()
    rmSync(folder, { recursive: true })
  }
}

async function time(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

function siteReport(): string {
  const row = (index: number) =>
    `<tr><td>${index}</td><td>Gros œuvre</td><td>Reprendre le ragréage du palier R+${index % 7}, escalier B : écart de 12 mm relevé à la règle.</td><td>Établissements Charbonnier</td><td>${1 + (index % 28)}/03/2025</td></tr>`
  // Each section ends with a page break, except the last, which would otherwise risk a blank page
  // after it. Its 18 rows have to fit on one page: if they overflowed, the count of pages in
  // `measure` would stop the run.
  const section = (page: number) =>
    `<section><h2>${page}. Bâtiment ${page}</h2><table><tr><th>N°</th><th>Lot</th><th>Observation</th><th>Entreprise</th><th>Échéance</th></tr>${Array.from({ length: 18 }, (_, index) => row(index + 1)).join("")}</table></section>`
  return `<!doctype html><html lang="fr"><head><meta charset="utf-8"><title>Compte rendu n°24 — Résidence Les Tilleuls</title>
<style>body { font: 11px/1.5 sans-serif } section { break-after: page } section:last-child { break-after: auto }
table { width: 100%; border-collapse: collapse } td, th { padding: 4px 6px; border: 1px solid #c6cecb; text-align: left }</style>
</head><body>${Array.from({ length: PAGES }, (_, index) => section(index + 1)).join("")}</body></html>`
}
