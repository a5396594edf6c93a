import { useEffect, useState, type RefObject } from "react"

/** By overlay, the element that had the focus when it opened. */
const openers = new WeakMap<Element, Element | null>()
const OVERLAY = "data-couche"

/** Marks the element that `useFocusReturn` is given. */
export const overlayMark = { [OVERLAY]: "" }

/**
 * When the overlay closes, the focus goes back to where it was. If that lay in another overlay, closed meanwhile, it goes
 * back to where that one was opened from.
 */
export function useFocusReturn(overlay: RefObject<Element | null>): void {
  const [opener] = useState(() => document.activeElement)
  useEffect(() => {
    if (overlay.current) openers.set(overlay.current, opener)
    return () => {
      const isFocusElsewhere = document.activeElement !== null && document.activeElement !== document.body
      if (isFocusElsewhere) return
      let target = opener
      while (target && !target.isConnected) {
        const closed = target.closest(`[${OVERLAY}]`)
        target = (closed && openers.get(closed)) ?? null
      }
      if (target instanceof HTMLElement) target.focus()
    }
  }, [overlay, opener])
}
