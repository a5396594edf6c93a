import { useCallback, useEffect, useEffectEvent, useRef, useState } from "react"
import type { VirtuosoHandle } from "react-virtuoso"
import type { HistoryRow } from "./historyRows.ts"

/**
 * The list scrolls with what stands around it, and draws only the rows in sight. The conversation on screen is brought
 * there whenever it changes.
 */
export function useRowInView(conversationId: string | undefined, rows: readonly HistoryRow[]) {
  const [scroller, setScroller] = useState<HTMLElement>()
  const virtuoso = useRef<VirtuosoHandle>(null)
  const findScroller = useCallback((list: HTMLElement | null) => {
    if (list) setScroller(scrollParentOf(list))
  }, [])

  const bringIntoView = useEffectEvent((id: string) => {
    const drawn = document.getElementById(`c-${id}`)
    const index = rows.findIndex(({ key }) => key === id)
    if (drawn) drawn.scrollIntoView({ block: "nearest", behavior: "smooth" })
    else if (index >= 0) virtuoso.current?.scrollToIndex({ index, align: "center" })
  })
  useEffect(() => {
    if (!conversationId || !scroller) return
    // The rows of a list that has just appeared are drawn in the second frame.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => bringIntoView(conversationId))
    })
    return () => cancelAnimationFrame(frame)
  }, [conversationId, scroller])

  return { scroller, findScroller, virtuoso }
}

function scrollParentOf(element: HTMLElement): HTMLElement {
  const { parentElement } = element
  if (!parentElement) return element
  const scrolls = /auto|scroll/.test(getComputedStyle(parentElement).overflowY)
  return scrolls ? parentElement : scrollParentOf(parentElement)
}
