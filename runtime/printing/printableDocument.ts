import { pathToFileURL } from "node:url"
import type { ProtocolSession } from "../browser/protocolConnection.ts"
import type { FileRequestGuard, PdfOptions } from "../desktopRuntime.ts"
import { pdfParameters } from "./pdfParameters.ts"
import { borrowPrintingBrowser } from "./printingBrowser.ts"

export interface PrintableDocument {
  toPdf(options: PdfOptions): Promise<Uint8Array>
  close(): Promise<void>
}

const LOADING_PATIENCE_MS = 60_000

/** Lays a file out without running any script of it. The guard judges every local file that it asks for, itself first. */
export async function openPrintableDocument(
  file: string,
  guard: FileRequestGuard,
): Promise<PrintableDocument> {
  const { browser, giveBack } = borrowPrintingBrowser()
  const { connection } = browser
  let targetId: string | null = null
  const close = async () => {
    if (targetId) connection.tell("Target.closeTarget", { targetId })
    giveBack()
  }
  try {
    ;({ targetId } = await connection.send("Target.createTarget", { url: "about:blank" }))
    const { sessionId } = await connection.send("Target.attachToTarget", { targetId, flatten: true })
    const page = connection.session(sessionId)
    guardFiles(page, guard)
    await load(page, pathToFileURL(file).href)
    return { toPdf: (options) => printToPdf(page, options), close }
  } catch (error) {
    await close()
    throw error
  }
}

function guardFiles(page: ProtocolSession, guard: FileRequestGuard): void {
  page.on("Fetch.requestPaused", ({ requestId, request, resourceType }) => {
    if (guard.allows(request.url)) return page.tell("Fetch.continueRequest", { requestId })
    page.tell("Fetch.failRequest", { requestId, errorReason: "AccessDenied" })
    guard.refused(request.url, resourceType)
  })
  page.tell("Fetch.enable", { patterns: [{ urlPattern: "file://*" }] })
}

async function load(page: ProtocolSession, address: string): Promise<void> {
  const loaded = Promise.withResolvers<void>()
  loaded.promise.catch(() => {})
  page.on("Page.loadEventFired", () => loaded.resolve())
  page.on("Inspector.targetCrashed", () => loaded.reject(new Error("La mise en page du document a échoué.")))
  const impatience = setTimeout(
    () => loaded.reject(new Error("Le document met trop de temps à s’ouvrir.")),
    LOADING_PATIENCE_MS,
  )
  try {
    await page.send("Page.enable")
    const [{ errorText }] = await Promise.all([page.send("Page.navigate", { url: address }), loaded.promise])
    if (errorText) throw new Error(`Le document n’a pas pu être ouvert (${errorText}).`)
  } finally {
    clearTimeout(impatience)
  }
}

async function printToPdf(page: ProtocolSession, options: PdfOptions): Promise<Uint8Array> {
  const { data } = await page.send("Page.printToPDF", pdfParameters(options))
  return Buffer.from(data, "base64")
}
