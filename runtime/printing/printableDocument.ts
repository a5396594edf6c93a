/*
 * Lays out one local file in a page borrowed from the printing browser, then turns it into PDF
 * bytes on demand. The file guard goes in first, then the page navigates, and the caller gets the
 * document only once it has loaded. From then on the caller holds the page and must close the
 * document to give it back; when opening fails, the page is given back here.
 */
import { pathToFileURL } from "node:url"
import { onDocumentLoaded } from "../browser/onDocumentLoaded.ts"
import type { ProtocolSession } from "../browser/protocolConnection.ts"
import type { FileRequestGuard, PdfOptions } from "../desktopRuntime.ts"
import { pdfParameters } from "./pdfParameters.ts"
import { borrowPage, type BorrowedPage } from "./printingBrowser.ts"

export interface PrintableDocument {
  toPdf(options: PdfOptions): Promise<Uint8Array>
  close(): void
}

const LOADING_PATIENCE_MS = 60_000

/** Lays a file out without running any script of it. The guard judges every local file that it asks for, itself first. */
export async function openPrintableDocument(
  file: string,
  guard: FileRequestGuard,
): Promise<PrintableDocument> {
  const borrowed = await borrowPage()
  const { page, giveBack } = borrowed
  try {
    // Must come before the navigation, or the document's first requests would load unjudged.
    guardFiles(page, guard)
    await load(borrowed, pathToFileURL(file).href)
    return { toPdf: (options) => printToPdf(page, options), close: giveBack }
  } catch (error) {
    giveBack()
    throw error
  }
}

function guardFiles(page: ProtocolSession, guard: FileRequestGuard): void {
  // A paused request waits until it is continued or failed, so both branches answer it.
  page.on("Fetch.requestPaused", ({ requestId, request, resourceType }) => {
    if (guard.allows(request.url)) return page.tell("Fetch.continueRequest", { requestId })
    page.tell("Fetch.failRequest", { requestId, errorReason: "AccessDenied" })
    guard.refused(request.url, resourceType)
  })
  page.tell("Fetch.enable", { patterns: [{ urlPattern: "file://*" }] })
}

async function load({ page, browserEnded }: BorrowedPage, address: string): Promise<void> {
  // Crash, browser end and timeout share this promise: the first to reject it sets the message,
  // and later ones change nothing. The race has already subscribed to it, so a crash after loading
  // doesn't surface as an unhandled rejection.
  const failure = Promise.withResolvers<never>()
  const fail = () => failure.reject(new Error("La mise en page du document a échoué."))
  page.on("Inspector.targetCrashed", fail)
  void browserEnded.then(fail)
  const impatience = setTimeout(
    () => failure.reject(new Error("Le document met trop de temps à s’ouvrir.")),
    LOADING_PATIENCE_MS,
  )
  try {
    await Promise.race([failure.promise, navigate(page, address)])
  } finally {
    clearTimeout(impatience)
  }
}

async function navigate(page: ProtocolSession, address: string): Promise<void> {
  const loaded = Promise.withResolvers<void>()
  // Subscribed before navigating, since a small file may finish loading very soon after.
  onDocumentLoaded(page, loaded.resolve)
  // Waited for: a page that leaves for its document in the meantime would tell nothing of it.
  await page.send("Page.enable")
  const { errorText } = await page.send("Page.navigate", { url: address })
  // Thrown before waiting for the load, so that a missing file fails at once with its reason.
  if (errorText) throw new Error(`Le document n’a pas pu être ouvert (${errorText}).`)
  await loaded.promise
}

async function printToPdf(page: ProtocolSession, options: PdfOptions): Promise<Uint8Array> {
  const { data } = await page.send("Page.printToPDF", pdfParameters(options))
  return Buffer.from(data, "base64")
}
