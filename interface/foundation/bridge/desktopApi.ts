import type { OrvelDesktop } from "#common/desktop/orvelDesktop.ts"

declare global {
  interface Window {
    orvelDesktop?: OrvelDesktop
  }
}

/** The desktop process as a page reaches it; nothing when the page runs in a browser. */
export function desktopApi(): OrvelDesktop | undefined {
  return typeof window === "undefined" ? undefined : window.orvelDesktop
}

export function hasDesktopBridge(): boolean {
  return desktopApi() !== undefined
}
