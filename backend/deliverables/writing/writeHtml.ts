import { Marked } from "marked"
import { withTitle } from "./withTitle.ts"

/** A text that a model wrote may hold anything: its HTML is shown as text, and its links lead to the web or to a mail. */
const marked = new Marked({
  renderer: {
    html: ({ text }) => escapeHtml(text),
    image: ({ text }) => escapeHtml(text),
    link({ href, tokens }) {
      const label = this.parser.parseInline(tokens)
      return /^(https?:|mailto:)/i.test(href) ? `<a href="${escapeHtml(href)}">${label}</a>` : label
    },
  },
})

/** A markdown text as a page to read or to print. */
export function writeHtml(title: string, markdown: string): string {
  return `<!doctype html>
<html lang="fr">
<head><meta charset="utf-8"><title>${escapeHtml(title)}</title><style>${STYLE}</style></head>
<body>${marked.parse(withTitle(title, markdown), { async: false })}</body>
</html>
`
}

const STYLE = `
  @page { size: A4; margin: 20mm 18mm }
  body { font: 11pt/1.5 Calibri, Carlito, Arial, sans-serif; color: #1a1a1a; max-width: 174mm; margin: 0 auto }
  h1 { font-size: 18pt } h2 { font-size: 14pt } h3 { font-size: 12pt }
  h1, h2, h3 { line-height: 1.25; break-after: avoid }
  table { border-collapse: collapse; width: 100% }
  th, td { border: 1px solid #bfbfbf; padding: 4px 7px; text-align: left; vertical-align: top }
  th { background: #ededed } tr { break-inside: avoid }
  blockquote { margin: 0; padding-left: 12px; border-left: 3px solid #bfbfbf }
  pre { white-space: pre-wrap }`

const ENTITIES: Record<string, string> = { "&": "&amp;", "<": "&lt;", ">": "&gt;", '"': "&quot;" }

function escapeHtml(text: string): string {
  return text.replace(/[&<>"]/g, (character) => ENTITIES[character]!)
}
