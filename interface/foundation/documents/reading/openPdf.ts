import {
  getDocument,
  GlobalWorkerOptions,
  VerbosityLevel,
  type PDFPageProxy,
} from "pdfjs-dist/legacy/build/pdf.mjs"
import rendererAddress from "pdfjs-dist/legacy/build/pdf.renderer.min.mjs?worker&url"
// oxlint-disable-next-line import/default -- the build makes it
import workerAddress from "pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url"
import { PdfLibraryFiles } from "./pdfLibraryFiles.ts"

// The second draws the pages: a crowded plan then leaves the screen free.
GlobalWorkerOptions.workerSrc = workerAddress
GlobalWorkerOptions.rendererSrc = rendererAddress

const SCALE = 1.6
/** A plan of the largest format would otherwise take hundreds of megabytes. */
const MOST_PIXELS = 2 ** 24

export interface PdfPages {
  count: number
  /** The first page, already drawn; none when the document has no page. */
  ready: PdfPage[]
  page(number: number): Promise<PdfPage>
}

export interface PdfPage {
  number: number
  width: number
  height: number
  /** The same canvas until `forget`, which takes its memory back. */
  draw(): Promise<HTMLCanvasElement>
  forget(): void
}

export async function openPdf(blob: Blob, life: AbortSignal): Promise<PdfPages> {
  const loading = getDocument({
    data: await blob.arrayBuffer(),
    verbosity: VerbosityLevel.ERRORS,
    BinaryDataFactory: PdfLibraryFiles,
  })
  life.addEventListener("abort", () => void loading.destroy())
  const pdf = await loading.promise
  const page = async (number: number) => drawablePage(await pdf.getPage(number))
  if (pdf.numPages === 0) return { count: 0, ready: [], page }
  const first = await page(1)
  life.addEventListener("abort", first.forget)
  await first.draw()
  return {
    count: pdf.numPages,
    ready: [first],
    // One damaged page hides none of the others.
    page: (number) => page(number).catch((error: unknown) => unreadablePage(number, first, error)),
  }
}

function drawablePage(page: PDFPageProxy): PdfPage {
  const { width, height } = page.getViewport({ scale: SCALE })
  let drawing: Drawing | undefined
  return {
    number: page.pageNumber,
    width,
    height,
    draw() {
      drawing ??= startDrawing(page)
      return drawing.canvas
    },
    forget() {
      drawing?.end()
      drawing = undefined
    },
  }
}

function unreadablePage(number: number, { width, height }: PdfPage, error: unknown): PdfPage {
  return { number, width, height, draw: () => Promise.reject(error), forget: () => undefined }
}

interface Drawing {
  canvas: Promise<HTMLCanvasElement>
  end(): void
}

function startDrawing(page: PDFPageProxy): Drawing {
  const { width, height } = page.getViewport({ scale: SCALE })
  const density = Math.min(Math.max(devicePixelRatio, 1), Math.sqrt(MOST_PIXELS / (width * height)))
  const viewport = page.getViewport({ scale: SCALE * density })
  const canvas = document.createElement("canvas")
  canvas.width = Math.ceil(viewport.width)
  canvas.height = Math.ceil(viewport.height)
  const task = page.render({ canvas, viewport })
  return {
    canvas: task.promise.then(() => canvas),
    end() {
      task.cancel()
      page.cleanup()
      // Left to the collector, the pages of a long document would fill the memory first.
      canvas.width = 0
    },
  }
}
