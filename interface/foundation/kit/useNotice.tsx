import { useCallback, useEffect, useRef, useState, type ReactNode } from "react"
import { FinancialLayer } from "./FinancialLayer.tsx"

/**
 * The transient notice of a screen: `dire` shows a text in place of the one before, for its full time; the screen draws
 * `avis` once, anywhere.
 */
export function useNotice(durationMs = 4200): { dire: (texte: string) => void; avis: ReactNode } {
  const [texte, setTexte] = useState("")
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const dire = useCallback(
    (next: string) => {
      clearTimeout(timer.current)
      setTexte(next)
      timer.current = setTimeout(() => setTexte(""), durationMs)
    },
    [durationMs],
  )
  const avis = texte && (
    <FinancialLayer>
      <div className="ffin-toast" role="status">
        {texte}
      </div>
    </FinancialLayer>
  )
  return { dire, avis }
}
