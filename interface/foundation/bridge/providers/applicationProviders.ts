/*
 * Answers the application and shell channels from inside a browser page: a restart reloads the
 * page, system details are fixed values, and reading or setting the zoom goes through one
 * function.
 */
import { readZoom } from "../../theme/zoom.ts"
import { ipcBridge } from "../ipcBridge.ts"

export function installApplicationProviders(): void {
  const { application, shell } = ipcBridge
  application.restart.provider(() => window.location.reload())
  application.systemInfo.provider(() => ({
    cacheDir: "/tmp/orvel/cache",
    workDir: "/tmp/orvel/work",
    logDir: "/tmp/orvel/log",
    platform: "web",
    arch: "wasm",
  }))
  application.updateInfo.provider(() => ({ success: true }))
  application.getZoomFactor.provider(() => readZoom())
  application.setZoomFactor.provider(({ factor }) => readZoom(factor))
  shell.openExternal.provider((address) => {
    // Addresses with another scheme, such as `mailto:` or `file:`, are dropped silently.
    if (/^https?:/i.test(address)) window.open(address, "_blank", "noopener")
  })
}
