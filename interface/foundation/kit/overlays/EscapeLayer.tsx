import Portal from "@rc-component/portal"
import { useEffect, useEffectEvent, useRef, type ReactNode } from "react"

/** What lies over the page, in the order it was opened. */
const layers: object[] = []

/** While drawn, takes its place over the page: Escape reaches what was opened last, and nothing below it. */
export function EscapeLayer({ onEscape, children }: { onEscape: () => void; children: ReactNode }) {
  const escape = useEffectEvent(onEscape)
  const isCovered = useRef(false)

  useEffect(() => {
    const layer = {}
    layers.push(layer)
    const pressed = (event: KeyboardEvent) => {
      if (event.key !== "Escape" || event.isComposing || event.defaultPrevented) return
      if (layers.at(-1) !== layer || isCovered.current) return
      event.preventDefault()
      escape()
    }
    window.addEventListener("keydown", pressed)
    return () => {
      window.removeEventListener("keydown", pressed)
      layers.splice(layers.indexOf(layer), 1)
    }
  }, [])

  // The component kit orders its own windows, lists and calendars: standing among them tells, just before the listener
  // above, whether one of them is open over this layer and takes the key.
  return (
    <Portal open getContainer={false} onEsc={({ top }) => (isCovered.current = !top)}>
      {children}
    </Portal>
  )
}
