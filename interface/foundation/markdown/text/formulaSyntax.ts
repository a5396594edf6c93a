import type { TokenizerAndRendererExtension } from "marked"

export interface FormulaToken {
  type: "formula" | "displayFormula"
  raw: string
  text: string
  /** Its closing mark has not come yet. */
  open?: boolean
}

const DISPLAY = /^ {0,3}(?:\$\$([^]+?)\$\$|\\\[([^]+?)\\\])[ \t]*(?:\n|$)/
const OPEN_DISPLAY = /^ {0,3}(?:\$\$|\\\[)[ \t]*\n([^]*)$/
const INLINE = /^(?:\$\$([^\n]+?)\$\$|\$(?!\s)((?:\\.|[^\\$\n])+?)(?<!\s)\$(?![\p{L}\d])|\\\((.+?)\\\))/u

/** « \[annexe 3\] » may be a formula, or brackets that someone escaped. */
function looksTyped(text: string): boolean {
  return /^\s|[\\^_={}]|^[a-z]$/i.test(text)
}

/** Formulas between dollars or TeX's own brackets. A dollar beside a blank or before a digit is an amount. */
export const formulaSyntax: TokenizerAndRendererExtension[] = [
  {
    name: "displayFormula",
    level: "block",
    // Looked for within the paragraph only, or a long text would be searched to its end for each of them.
    start: (source) => {
      const end = source.indexOf("\n\n")
      const at = source.slice(0, end < 0 ? undefined : end).search(/\n {0,3}(?:\$\$|\\\[)/)
      return at < 0 ? undefined : at + 1
    },
    tokenizer(source): FormulaToken | undefined {
      const closed = DISPLAY.exec(source)
      if (closed) {
        const text = closed[1] ?? closed[2]!
        if (closed[1] === undefined && !looksTyped(text)) return undefined
        return { type: "displayFormula", raw: closed[0], text: text.trim() }
      }
      const open = OPEN_DISPLAY.exec(source)
      return open ? { type: "displayFormula", raw: open[0], text: open[1]!, open: true } : undefined
    },
    renderer: ({ text }) => `<code class="language-math">${escapeHtml(text)}\n</code>`,
  },
  {
    name: "formula",
    level: "inline",
    start: (source) => source.indexOf("$"),
    tokenizer(source): FormulaToken | undefined {
      const [raw, display, dollars, brackets] = INLINE.exec(source) ?? []
      if (!raw || (brackets !== undefined && !looksTyped(brackets))) return undefined
      return { type: "formula", raw, text: (display ?? dollars ?? brackets)!.trim() }
    },
    renderer: ({ text }) => `<code class="math-inline">${escapeHtml(text)}</code>`,
  },
]

function escapeHtml(text: string): string {
  return text.replaceAll("&", "&amp;").replaceAll("<", "&lt;")
}
