/*
 * Turns a document into content that a view can draw, with its extension choosing the reader. PDFs
 * open through a module loaded on demand, workbooks, Word documents and slides each go to a new
 * worker through `askWorker`, and images and texts are read in place. The `life` signal goes to
 * each reader that holds something to release; texts hold nothing, so `readText` does without it.
 */
import { decodeText } from "#common/bytes/decodeText.ts"
import { IMAGE_TYPES } from "../../files/projectImages.ts"
import { previewKindOf } from "../previewKind.ts"
import { askWorker } from "./askWorker.ts"
import type { PdfPages } from "./openPdf.ts"
import type { Sheet } from "./sheet.ts"

const LONGEST_TEXT = 200_000

export type PreviewContent =
  | { kind: "pdf"; pages: PdfPages }
  | { kind: "excel"; sheets: Sheet[] }
  | { kind: "word"; html: string }
  | { kind: "ppt"; slides: string[][] }
  | { kind: "image"; address: string }
  | { kind: "text"; text: string }

/** Rejects for a damaged document. What the content holds beyond its texts is given back when its life ends. */
export async function readPreview(blob: Blob, extension: string, life: AbortSignal): Promise<PreviewContent> {
  // `previewKindOf` expects a file name, but one without a dot is its own extension: « xlsx »
  // gives « excel ».
  const kind = previewKindOf(extension)
  switch (kind) {
    case "pdf": {
      const { openPdf } = await import("./openPdf.ts")
      return { kind, pages: await openPdf(blob, life) }
    }
    case "excel": {
      const worker = new Worker(new URL("./workbook.worker.ts", import.meta.url), { type: "module" })
      return { kind, sheets: await askWorker(worker, { blob, extension }, life) }
    }
    case "word": {
      const worker = new Worker(new URL("./word.worker.ts", import.meta.url), { type: "module" })
      // The cleaning happens here and not in the worker, since DOMPurify needs a DOM and workers
      // have none. The worker's HTML must not leave this function before it.
      const [{ cleanWordHtml }, html] = await Promise.all([
        import("./cleanWordHtml.ts"),
        askWorker<string>(worker, blob, life),
      ])
      return { kind, html: cleanWordHtml(html) }
    }
    case "ppt": {
      const worker = new Worker(new URL("./slides.worker.ts", import.meta.url), { type: "module" })
      return { kind, slides: await askWorker(worker, blob, life) }
    }
    case "image":
      return { kind, address: await readImage(blob, extension, life) }
    // Takes « unknown » as well as « text »: a document of an unlisted extension is tried as text,
    // and rejected if its bytes do not decode.
    default:
      return { kind: "text", text: await readText(blob) }
  }
}

async function readImage(blob: Blob, extension: string, life: AbortSignal): Promise<string> {
  // Browsers recognise images by their bytes, but drawings by their type alone.
  const address = URL.createObjectURL(blob.slice(0, blob.size, IMAGE_TYPES[extension]))
  // Registered before the decoding, so that the address of a damaged image is given back too.
  life.addEventListener("abort", () => URL.revokeObjectURL(address))
  const image = new Image()
  image.src = address
  // Rejects for an image that the browser cannot decode, before its address reaches a view.
  await image.decode()
  return address
}

async function readText(blob: Blob): Promise<string> {
  // A character takes four bytes at most.
  const start = blob.slice(0, 4 * LONGEST_TEXT)
  const text = decodeText(new Uint8Array(await start.arrayBuffer()))
  if (text === undefined) throw new Error("Ce fichier n’est pas un texte")
  // The 800,000 bytes read may be as many one-byte characters, four times what is kept.
  return text.slice(0, LONGEST_TEXT)
}
