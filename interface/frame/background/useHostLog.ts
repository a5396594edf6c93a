import { useEffect } from "react"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"

/** Repeats in this page's console what the serving host writes in its own, in the web mode. */
export function useHostLog(): void {
  useEffect(
    () =>
      ipcBridge.application.logStream.on(({ tag, message, level, data }) => {
        const write = level === "error" ? console.error : level === "warn" ? console.warn : console.log
        const style = "color: #7c3aed; font-weight: bold"
        write(`%c[Main:${tag}]%c ${message}`, style, "", ...(data === undefined ? [] : [data]))
      }),
    [],
  )
}
