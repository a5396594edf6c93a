/*
 * Opens a shadow root on a host element and draws the children into it through a portal. The first
 * render leaves the host empty; once `attach` has styled the root and stored it, a second render
 * fills it.
 */
import { useCallback, useState, type ReactNode } from "react"
import { createPortal } from "react-dom"
import { markdownShadowStyle } from "./styles/markdownShadowStyle.ts"

/** Draws its children where the styles of the page don't reach. */
export function ShadowView({ children }: { children: ReactNode }) {
  const [root, setRoot] = useState<ShadowRoot | null>(null)
  const attach = useCallback((host: HTMLDivElement | null) => {
    if (!host) return
    // An element accepts one shadow root and `attachShadow` throws on a second call, so a host
    // that is attached again keeps its own.
    const opened = host.shadowRoot ?? host.attachShadow({ mode: "open" })
    markdownShadowStyle(opened)
    setRoot(opened)
  }, [])
  return (
    <div className="markdown-shadow" ref={attach}>
      {root && createPortal(children, root)}
    </div>
  )
}
