/*
 * Reloads the page when one finger pulls down far enough from the very top. Touch start decides
 * whether the gesture counts, moves record the distance, and touch end acts on it, all through two
 * variables that live as long as the effect.
 */
import { useEffect } from "react"
import { useStandaloneDisplay } from "#interface/foundation/state/useStandaloneDisplay.ts"

const PULL_PX = 70

/**
 * Nearest ancestor, the element included, that overflows and may scroll vertically.
 */
function scrollerOf(element: Element): Element | null {
  for (let at: Element | null = element; at; at = at.parentElement) {
    const { overflowY } = getComputedStyle(at)
    if (at.scrollHeight > at.clientHeight && (overflowY === "auto" || overflowY === "scroll")) return at
  }
  return null
}

/** An installed web application has no button to load the page again: pulling it down from its top does. */
export function usePullToRefresh(): void {
  const isStandalone = useStandaloneDisplay()
  useEffect(() => {
    const content = document.querySelector(".layout-content") ?? document.scrollingElement
    if (!isStandalone || !content) return
    let start: number | null = null
    let distance = 0

    // An inner list that is scrolled down must scroll back up first, so its own scroller is
    // checked too; absent elements count as being at the top.
    const isAtTop = (target: Element) =>
      window.scrollY === 0 &&
      [document.scrollingElement, content, scrollerOf(target)].every((element) => !element?.scrollTop)
    const begin = (event: TouchEvent) => {
      const target = event.target as HTMLElement
      const isTyping = target.isContentEditable || target.closest("input, textarea") !== null
      const isPull = event.touches.length === 1 && !isTyping && isAtTop(target)
      // A second finger sets this to null, which cancels the pull.
      start = isPull ? event.touches[0]!.clientY : null
      distance = 0
    }
    const move = (event: TouchEvent) => {
      // The latest distance counts, not the longest: pulling 100 px and returning to 40 does not
      // reload.
      if (start !== null) distance = event.touches[0]!.clientY - start
    }
    const end = () => {
      if (start !== null && distance >= PULL_PX) window.location.reload()
      start = null
    }

    const target = content as HTMLElement
    target.addEventListener("touchstart", begin, { passive: true })
    target.addEventListener("touchmove", move, { passive: true })
    target.addEventListener("touchend", end, { passive: true })
    return () => {
      target.removeEventListener("touchstart", begin)
      target.removeEventListener("touchmove", move)
      target.removeEventListener("touchend", end)
    }
  }, [isStandalone])
}
