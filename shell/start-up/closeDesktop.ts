import { errorMessage } from "../errorMessage.ts"
import { stopMailBridges } from "../mail/startMailBridges.ts"
import type { Desktop } from "./createDesktop.ts"

/** How the application ends, whoever asks for it: a closed window, the user, the system or an error. */
export function planClosing(desktop: Desktop, host: NodeJS.Process): void {
  const { runtime, launcher, projectFolders, mailBridges } = desktop
  const { application } = runtime

  application.on("allWindowsClosed", () => {
    if (application.platform !== "darwin") application.quit()
  })

  // Nothing is waited for: each step only sends its signal.
  application.on("willQuit", () => {
    stopMailBridges(mailBridges())
    try {
      projectFolders.arreterTout(true)
    } catch (error) {
      console.error(`[apercu] arrêt des sessions: ${errorMessage(error)}`)
    }
    launcher.stopBackend()
  })

  for (const signal of ["SIGINT", "SIGTERM"] as const) {
    host.on(signal, () => {
      launcher.stopBackend()
      application.quit()
    })
  }
  // After an orderly end there is no backend left to kill.
  host.on("exit", () => launcher.stopBackend(true))
}
