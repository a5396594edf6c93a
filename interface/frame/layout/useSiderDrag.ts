/*
 * Turns a mouse drag on the sider's edge into opening and collapsing. The press stores its
 * position and the sider's state; while these are set, window listeners follow the mouse until the
 * button is released or the window loses focus.
 */
import { useEffect, useEffectEvent, useState, type MouseEvent as ReactMouseEvent } from "react"
import { collapsedAfterDrag } from "./siderWidth.ts"

/** The edge of the sider, which opens and collapses it as it is dragged. */
export function useSiderDrag(isCollapsed: boolean, setCollapsed: (collapsed: boolean) => void) {
  const [start, setStart] = useState<{ x: number; collapsed: boolean }>()
  // An effect event sees the current `isCollapsed`, so the listeners need not be attached anew
  // when the sider toggles during the drag.
  const move = useEffectEvent(({ clientX }: MouseEvent) => {
    if (!start) return
    const collapsed = collapsedAfterDrag(start.collapsed, isCollapsed, clientX - start.x)
    // Calls back at a change only, not at every movement.
    if (collapsed !== isCollapsed) setCollapsed(collapsed)
  })

  useEffect(() => {
    if (!start) return
    const end = () => setStart(undefined)
    const { style } = document.body
    style.cursor = "col-resize"
    style.userSelect = "none"
    window.addEventListener("mousemove", move)
    window.addEventListener("mouseup", end)
    window.addEventListener("blur", end)
    return () => {
      style.cursor = ""
      style.userSelect = ""
      window.removeEventListener("mousemove", move)
      window.removeEventListener("mouseup", end)
      window.removeEventListener("blur", end)
    }
  }, [start])

  return {
    isDragging: start !== undefined,
    onMouseDown(event: ReactMouseEvent) {
      // Main button only; preventDefault then keeps the press from starting a text selection.
      if (event.button !== 0) return
      event.preventDefault()
      setStart({ x: event.clientX, collapsed: isCollapsed })
    },
  }
}
