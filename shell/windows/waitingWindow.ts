/*
 * Shows a small start-up window from a page embedded in the code, and closes it on request.
 * Neither function lets a failure through: opening answers null, which closing accepts, so a
 * caller needs no special case.
 */
import type { DesktopRuntime, DesktopWindow } from "#runtime/desktopRuntime.ts"
import { BACKGROUND_COLOUR } from "./appWindow.ts"

/**
 * Needs no file and no script. It is percent-encoded when placed in the `data:` address, because
 * the `#` of a colour would otherwise start a fragment and cut the page short.
 */
const CONTENT = `<!doctype html>
<html lang="fr">
  <meta charset="utf-8">
  <title>Orvel</title>
  <style>
    body { margin: 0; height: 100vh; display: grid; place-content: center; gap: 8px; text-align: center;
      background: ${BACKGROUND_COLOUR}; color: #e8edf6; font: 14px system-ui, sans-serif; user-select: none; cursor: default }
    strong { font-size: 26px }
    span { opacity: 0.7 }
  </style>
  <strong>Orvel</strong>
  <span>Démarrage en cours…</span>
</html>`

/** Fills the time that the backend takes to start, so that nobody starts the application twice. */
export async function ouvrirAttente(runtime: DesktopRuntime): Promise<DesktopWindow | null> {
  try {
    const window = await runtime.openWindow({
      title: "Orvel",
      width: 340,
      height: 170,
      backgroundColour: BACKGROUND_COLOUR,
      address: `data:text/html;charset=utf-8,${encodeURIComponent(CONTENT)}`,
      scripts: false,
      frameless: true,
      resizable: false,
    })
    window.show()
    return window
  } catch (error) {
    console.error("[main] fenêtre d’attente non ouverte:", error)
    return null
  }
}

export function fermerAttente(window: DesktopWindow | null): void {
  try {
    window?.close()
  } catch {
    // It is already gone.
  }
}
