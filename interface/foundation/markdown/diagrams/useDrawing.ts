import { useEffect, useState } from "react"
import { randomBase36 } from "../../state/randomText.ts"
import { useThemeContext } from "../../theme/ThemeProvider.tsx"
import type { Drawing } from "./drawDiagram.ts"

const REST_MS = 300

/** The source once it has stopped changing: half a diagram is none. */
function useRested(code: string): string {
  const [rested, setRested] = useState(code)
  useEffect(() => {
    const timer = setTimeout(() => setRested(code), REST_MS)
    return () => clearTimeout(timer)
  }, [code])
  return rested
}

/** The drawing of a source; the last one stays until the next is there. Loading is told of the first one only. */
export function useDrawing(code: string): { drawing: Drawing | undefined; isLoading: boolean } {
  const { theme } = useThemeContext()
  const source = useRested(code)
  const [id] = useState(() => `mermaid-${randomBase36(8)}`)
  const [drawn, setDrawn] = useState<{ drawing?: Drawing }>()

  useEffect(() => {
    if (!source.trim()) return
    let isCurrent = true
    const show = (drawing?: Drawing) => {
      if (isCurrent) setDrawn({ drawing })
    }
    import("./drawDiagram.ts")
      .then(({ drawDiagram }) => drawDiagram(id, source, theme))
      .then(show, () => show())
    return () => {
      isCurrent = false
    }
  }, [id, source, theme])

  if (!source.trim()) return { drawing: undefined, isLoading: false }
  return { drawing: drawn?.drawing, isLoading: !drawn && code === source }
}
