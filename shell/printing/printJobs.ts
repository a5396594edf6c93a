import { randomInt } from "node:crypto"
import { rmSync } from "node:fs"
import { open } from "node:fs/promises"
import { join } from "node:path"
import type { DesktopRuntime, HiddenDocument } from "#runtime/desktopRuntime.ts"
import type { FileGuard } from "../windows/fileGuard.ts"
import { documentImpression, pagesValides } from "./impressionPages.ts"
import { optionsImpression } from "./pvPagination.ts"

interface Printer {
  runtime: DesktopRuntime
  fileGuard: Pick<FileGuard, "permettre">
}

/** HTML in, PDF out as Base64. */
export async function crPrintPdf(printer: Printer, html: unknown): Promise<string> {
  if (typeof html !== "string" || html === "") return ""
  return withHiddenDocument(printer, "orvel-cr", [html], async (document) => {
    const pdf = await document.toPdf(optionsImpression(html))
    return Buffer.from(pdf.buffer, pdf.byteOffset, pdf.byteLength).toString("base64")
  })
}

/** Prints page images through the system's dialog, one to a sheet. */
export async function imprimerPages(
  printer: Printer,
  request: unknown,
): Promise<{ ok: boolean; raison: string | null }> {
  const pages = pagesValides(request)
  if (!pages) return { ok: false, raison: "pages invalides" }
  const { titre } = request as { titre?: unknown }
  return withHiddenDocument(
    printer,
    "orvel-impression",
    documentImpression(titre, pages),
    async (document) => {
      const printers = await document.printers()
      if (printers.length === 0) return { ok: false, raison: "AUCUNE_IMPRIMANTE" }
      const { printed, reason } = await document.print()
      return { ok: printed, raison: printed ? null : reason }
    },
  )
}

/** Opens a text as a page that runs no script, in a file that only this job may read, and leaves nothing behind. */
async function withHiddenDocument<Result>(
  { runtime, fileGuard }: Printer,
  name: string,
  text: Iterable<string>,
  job: (document: HiddenDocument) => Promise<Result>,
): Promise<Result> {
  const folder = runtime.application.folder("temporary")
  const file = join(folder, `${name}-${Date.now()}-${randomInt(1_000_000_000)}.html`)
  const handle = await open(file, "wx", 0o600)
  const withdraw = fileGuard.permettre(file)
  function removeFile(): void {
    try {
      rmSync(file, { force: true })
    } catch {
      // The system's own cleaning will take it.
    }
  }
  // The application may be closed in the middle of a job.
  process.once("exit", removeFile)
  let document: HiddenDocument | null = null
  try {
    try {
      await handle.writeFile(text)
    } finally {
      await handle.close()
    }
    document = await runtime.openDocument(file)
    return await job(document)
  } finally {
    withdraw()
    await document?.close().catch(() => {})
    process.off("exit", removeFile)
    removeFile()
  }
}
