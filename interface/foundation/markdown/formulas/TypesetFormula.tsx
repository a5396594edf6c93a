import { renderToString } from "katex"
// The fonts count for the whole document; the rules must also stand where the formulas are.
import "katex/dist/katex.min.css"
import rules from "katex/dist/katex.min.css?raw"
import { useMemo, type ReactNode } from "react"
import { mathStyleSheet } from "../styles/markdownShadowStyle.ts"

mathStyleSheet.replaceSync(rules)

/** The longest blank or rule in a formula, in em: none may cover the text. */
const LARGEST_SIZE = 10

interface TypesetFormulaProps {
  text: string
  isDisplay: boolean
  otherwise: ReactNode
}

/** In a file of its own, with the typesetter and its fonts: most texts have no formula. */
export default function TypesetFormula({ text, isDisplay, otherwise }: TypesetFormulaProps) {
  const html = useMemo(() => typeset(text, isDisplay), [text, isDisplay])
  return html === undefined ? otherwise : <span dangerouslySetInnerHTML={{ __html: html }} />
}

/** Errors are drawn in the formula, in its place. */
function typeset(text: string, displayMode: boolean): string | undefined {
  try {
    return renderToString(text, {
      displayMode,
      throwOnError: false,
      errorColor: "var(--danger)",
      maxSize: LARGEST_SIZE,
      strict: "ignore",
    })
  } catch {
    return undefined
  }
}
