import { escapeMarkup } from "./escapeMarkup.ts"

/** Pages that the interface has drawn as images, checked and laid out one to a sheet. */
export interface PrintedPage {
  src: string
  paysage: boolean
}

export const PAGES_MAX = 200
export const OCTETS_MAX = 400 * 1024 * 1024

const TITLE_LENGTH = 200
const IMAGE_ADDRESS = /^data:image\/(?:jpeg|png);base64,[A-Za-z0-9+/]+=*$/

// Sheets are 1 mm short of the paper: a rounding error would otherwise add an empty page after each.
const STYLE = `
@page { size: A4 portrait; margin: 0 }
@page paysage { size: A4 landscape; margin: 0 }
html, body { margin: 0; padding: 0; background: #fff }
div { display: flex; align-items: center; justify-content: center; overflow: hidden; width: 210mm; height: 296mm; break-after: page }
div.paysage { page: paysage; width: 297mm; height: 209mm }
div:last-child { break-after: auto }
img { display: block; max-width: 100%; max-height: 100% }
`

/** The pages to print, or null when the request doesn't hold. */
export function pagesValides(request: unknown): PrintedPage[] | null {
  const { pages } = (request ?? {}) as Record<string, unknown>
  if (!Array.isArray(pages) || pages.length === 0 || pages.length > PAGES_MAX) return null

  const valid: PrintedPage[] = []
  let size = 0
  for (const page of pages) {
    const { src, paysage } = (page ?? {}) as Record<string, unknown>
    if (typeof src !== "string") return null
    size += src.length
    if (size > OCTETS_MAX || !IMAGE_ADDRESS.test(src)) return null
    valid.push({ src, paysage: paysage === true })
  }
  return valid
}

/** Piece by piece: whole, the text would hold every image a second time. */
export function* documentImpression(titre: unknown, pages: PrintedPage[]): Generator<string> {
  const title = typeof titre === "string" ? titre.slice(0, TITLE_LENGTH) : ""
  yield `<!doctype html>
<html lang="fr">
<head><meta charset="utf-8"><title>${escapeMarkup(title || "Document")}</title><style>${STYLE}</style></head>
<body>`
  for (const { src, paysage } of pages) {
    yield `<div${paysage ? ' class="paysage"' : ""}><img alt="" src="`
    yield src
    yield '"></div>'
  }
  yield "</body></html>"
}
