import { useCallback } from "react"

/**
 * For the frame of a table: marks it `data-tient` while the table fits its width. Only then may the head stick to the top
 * of the page, since a frame that scrolls sideways holds its head back.
 */
export function useFitsWidth(): (frame: HTMLElement | null) => (() => void) | undefined {
  return useCallback((frame) => {
    const table = frame?.firstElementChild
    if (!frame || !table || typeof ResizeObserver === "undefined") return
    const observer = new ResizeObserver(() =>
      frame.toggleAttribute("data-tient", table.scrollWidth <= frame.clientWidth),
    )
    observer.observe(frame)
    observer.observe(table)
    return () => observer.disconnect()
  }, [])
}
