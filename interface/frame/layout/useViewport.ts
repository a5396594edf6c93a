/*
 * Derives the kind of screen and the width from the window, and keeps components in step with its
 * resizing through useSyncExternalStore.
 */
import { useSyncExternalStore } from "react"

/** Small screens, and touch screens up to the size of a tablet. */
export function isMobileViewport(): boolean {
  const width = window.innerWidth
  const isTouch =
    window.matchMedia("(hover: none)").matches ||
    window.matchMedia("(pointer: coarse)").matches ||
    navigator.maxTouchPoints > 0
  // A touch screen 1000 wide counts as small, one 1024 wide does not.
  return width < 768 || (width < 1024 && isTouch)
}

function onResize(changed: () => void): () => void {
  window.addEventListener("resize", changed)
  return () => window.removeEventListener("resize", changed)
}

export function useIsMobile(): boolean {
  // The snapshot is a boolean, so a resize that does not change the answer causes no render.
  return useSyncExternalStore(onResize, isMobileViewport)
}

export function useWindowWidth(): number {
  return useSyncExternalStore(onResize, () => window.innerWidth)
}
