import { useEffect, useState } from "react"

const START_MS = 300
const PACE_MS = 80

/** The text as it is typed out, with its caret; whole for who wants no movement. */
export function useTypewriterPlaceholder(text: string): string {
  const [typed, setTyped] = useState({ text, length: 0 })
  const length = typed.text === text ? typed.length : 0
  const isStill = window.matchMedia("(prefers-reduced-motion: reduce)").matches
  useEffect(() => {
    if (isStill || length >= text.length) return
    const timer = setTimeout(() => setTyped({ text, length: length + 1 }), length === 0 ? START_MS : PACE_MS)
    return () => clearTimeout(timer)
  }, [text, length, isStill])
  return isStill || length === 0 || length === text.length ? text : `${text.slice(0, length)}|`
}
