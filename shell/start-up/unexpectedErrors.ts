import type { NativeDialogs } from "#runtime/desktopRuntime.ts"
import { errorMessage } from "../errorMessage.ts"

/**
 * Keeps the windows open when something breaks in the desktop process: they may hold entries that aren't saved yet. The
 * user is told once.
 */
export function outliveErrors(host: NodeJS.Process, dialogs: NativeDialogs): void {
  let isTold = false
  host.on("uncaughtException", (error) => {
    console.error("[orvel] erreur inattendue :", error)
    if (isTold) return
    isTold = true
    const text = [
      "Vos fenêtres restent ouvertes. Enregistrez votre travail, puis fermez Orvel et rouvrez-le.",
      `Détail technique : ${errorMessage(error)}`,
    ].join("\n\n")
    dialogs.errorBox("Orvel a rencontré une erreur", text).catch(() => {})
  })
}
