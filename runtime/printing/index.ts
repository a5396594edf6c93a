import { pathToFileURL } from "node:url"
import type { PdfOptions } from "../desktopRuntime.ts"
import { openPrintableDocument } from "./printableDocument.ts"

export type { PdfOptions } from "../desktopRuntime.ts"
export { endPrintingBrowser } from "./printingBrowser.ts"

/** Prints an HTML file to PDF. No script of it runs, and it gets no other file of this machine. */
export async function printHtmlFileToPdf(file: string, options: PdfOptions): Promise<Uint8Array> {
  const itself = pathToFileURL(file).href
  const document = await openPrintableDocument(file, {
    allows: (address) => address === itself,
    refused: (address) => console.warn(`[pdf] fichier local refusé : ${address.slice(0, 200)}`),
  })
  try {
    return await document.toPdf(options)
  } finally {
    document.close()
  }
}
