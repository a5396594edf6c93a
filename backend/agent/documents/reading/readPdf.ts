import type { TextItem } from "pdfjs-dist/types/src/display/api.js"
import type { Part } from "./readDocument.ts"

/** « 2 / 3 » on a line of its own. */
const PAGE_NUMBER = /^\s*\d+\s*\/\s*\d+\s*$/gm

export async function readPdf(bytes: Uint8Array): Promise<Part[]> {
  const { getDocument, VerbosityLevel } = await loadLibrary()
  const loading = getDocument({
    data: new Uint8Array(bytes),
    verbosity: VerbosityLevel.ERRORS,
    disableFontFace: true,
  })
  try {
    const document = await loading.promise
    const parts: Part[] = []
    for (let number = 1; number <= document.numPages; number++) {
      const page = await document.getPage(number)
      const { items } = await page.getTextContent()
      const text = items.map((item) => lineOf(item as TextItem)).join("")
      parts.push({ place: `page ${number}`, text: text.replace(PAGE_NUMBER, "") })
      page.cleanup()
    }
    return parts
  } finally {
    await loading.destroy()
  }
}

function lineOf({ str = "", hasEOL }: Partial<TextItem>): string {
  return hasEOL ? `${str}\n` : str
}

/** Its own worker, which it would look for beside itself, is given to it: a bundle has none, and this process is one. */
async function loadLibrary() {
  // @ts-expect-error -- this part of the library has no types
  const worker: object = await import("pdfjs-dist/legacy/build/pdf.worker.mjs")
  Object.assign(globalThis, { pdfjsWorker: worker })
  const { warn } = console
  // It warns that nothing can be drawn here, where only texts are read.
  console.warn = () => {}
  try {
    return await import("pdfjs-dist/legacy/build/pdf.mjs")
  } finally {
    console.warn = warn
  }
}
