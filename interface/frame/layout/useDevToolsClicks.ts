import { useRef } from "react"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"

const CLICKS = 3
const PAUSE_MS = 1_000

/** Three quick clicks on the logo open the developer tools, for whoever helps a user over the telephone. */
export function useDevToolsClicks(): { onClick(): void } {
  const last = useRef({ at: -Infinity, count: 0 })
  return {
    onClick() {
      const now = performance.now()
      const count = now - last.current.at < PAUSE_MS ? last.current.count + 1 : 1
      last.current = { at: now, count: count % CLICKS }
      if (count === CLICKS)
        ipcBridge.application.openDevTools
          .invoke()
          .catch((error) => console.error("Failed to open dev tools:", error))
    },
  }
}
