import type { DesktopApplication } from "#runtime/desktopRuntime.ts"
import { noter } from "./blackBox.ts"

interface Observed {
  app: DesktopApplication
  processus: NodeJS.Process
  /** Asked again at each event. */
  dossier: () => string
}

/** Only watches: what happens next to the process that broke stays the runtime's affair. */
export function brancher({ app, processus, dossier }: Observed): void {
  app.on("pageProcessGone", ({ reason, exitCode }) => {
    if (reason === "clean-exit") return
    noter(dossier(), { quoi: "fenetre", raison: reason, code: exitCode })
  })
  app.on("childProcessGone", ({ type, reason, exitCode }) => {
    if (reason === "clean-exit") return
    noter(dossier(), { quoi: "processus-enfant", raison: `${type}.${reason}`, code: exitCode })
  })
  processus.on("uncaughtExceptionMonitor", (error) => {
    noter(dossier(), { quoi: "coquille", raison: error?.name })
  })
}
