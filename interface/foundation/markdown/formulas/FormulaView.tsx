import { lazy, Suspense, type ReactNode } from "react"

const TypesetFormula = lazy(() => import("./TypesetFormula.tsx"))

interface FormulaViewProps {
  text: string
  isDisplay?: boolean
  /** Still being written: shown as typed, since half a formula is an error. */
  isOpen?: boolean
  /** In place of a formula that can't be typeset at all. */
  otherwise?: ReactNode
}

export function FormulaView({ text, isDisplay = false, isOpen, otherwise }: FormulaViewProps) {
  const source = <span className={isDisplay ? "formula-source display" : "formula-source"}>{text}</span>
  if (isOpen) return source
  return (
    <Suspense fallback={source}>
      <TypesetFormula text={text} isDisplay={isDisplay} otherwise={otherwise ?? source} />
    </Suspense>
  )
}
