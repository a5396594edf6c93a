/*
 * Reads the title and the format from the HTML with patterns, without parsing it, and falls back
 * to defaults when a pattern finds nothing. optionsImpression gathers the results, and row lays
 * out the header and the footer.
 */
import type { PdfOptions } from "#runtime/desktopRuntime.ts"
import { escapeMarkup } from "./escapeMarkup.ts"

/** What documents written as HTML say of their own pages, turned into the options of their PDF. */

const TITLE_LENGTH = 160
const TITLE = /<title>([^<]*)<\/title>/i
const FORMAT = /<meta\s+name="orvel-format"\s+content="(A[34])\s+(portrait|paysage)"\s*\/?>/i
/**
 * Stricter than the format's pattern: single spaces and no closing slash.
 */
const DOCUMENT_PAGE_SIZES = /<meta name="orvel-css-pages" content="true">/i

const TITLE_ENTITIES: Record<string, string> = {
  "&amp;": "&",
  "&lt;": "<",
  "&gt;": ">",
  "&quot;": '"',
  "&#39;": "'",
  "&apos;": "'",
}

/**
 * Written inline because Chromium doesn't apply the page's own styles to header and footer
 * templates.
 */
const ROW_STYLE = [
  "width: 100%",
  "box-sizing: border-box",
  "padding: 0 12mm",
  "display: flex",
  "justify-content: space-between",
  "font: 8px Arial, Helvetica, sans-serif",
  "color: #5A6470",
].join("; ")

/**
 * A single pass decodes each entity once. The pattern's alternatives are exactly the table's keys,
 * so the lookup finds a value; a new entity has to be added to both. The cut comes last and counts
 * decoded characters.
 */
export function titreDe(html: string): string {
  const [, text = ""] = TITLE.exec(html) ?? []
  return text
    .replace(/&(?:amp|lt|gt|quot|#39|apos);/g, (entity) => TITLE_ENTITIES[entity]!)
    .trim()
    .slice(0, TITLE_LENGTH)
}

export function formatDe(html: string): Pick<PdfOptions, "pageSize" | "landscape"> {
  // Without a match both defaults apply, giving A4 portrait. The pattern ignores case, hence the
  // conversions below: "a3 PORTRAIT" gives A3, not landscape.
  const [, size = "A4", orientation = "portrait"] = FORMAT.exec(html) ?? []
  return {
    pageSize: size.toUpperCase() === "A3" ? "A3" : "A4",
    landscape: orientation.toLowerCase() === "paysage",
  }
}

export function optionsImpression(html: string): PdfOptions {
  // Decoded by titreDe, the title may hold real brackets, so it is escaped again before entering
  // the templates.
  const title = escapeMarkup(titreDe(html))
  return {
    ...formatDe(html),
    preferDocumentPageSize: DOCUMENT_PAGE_SIZES.test(html),
    printBackground: true,
    marginsInInches: { top: 0.7, bottom: 0.7, left: 0.5, right: 0.5 },
    headerTemplate: row(title, "Orvel"),
    footerTemplate: row(title, 'Page <span class="pageNumber"></span> / <span class="totalPages"></span>'),
  }
}

/**
 * Inserts both sides as markup, so text must come already escaped. The footer relies on this for
 * the spans that Chromium fills with the page numbers.
 */
function row(left: string, right: string): string {
  return `<div style="${ROW_STYLE}"><span>${left}</span><span>${right}</span></div>`
}
