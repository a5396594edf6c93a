import Portal from "@rc-component/portal"
import type { ReactNode } from "react"

/**
 * Takes its place, for as long as it is drawn, in the one order of all that lies over the page: Escape reaches what was
 * opened last and nothing below it. The component kit's own windows, lists and calendars stand in the same order.
 */
export function EscapeLayer({ onEscape, children }: { onEscape: () => void; children: ReactNode }) {
  return (
    <Portal
      open
      getContainer={false}
      onEsc={({ top, event }) => {
        if (!top || event.defaultPrevented) return
        event.preventDefault()
        onEscape()
      }}
    >
      {children}
    </Portal>
  )
}
