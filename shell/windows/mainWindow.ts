import type { DesktopWindow } from "#runtime/desktopRuntime.ts"
import type { AppWindowOpener } from "./appWindow.ts"

export interface MainWindow {
  /** None before it opens and after it closed. */
  current(): DesktopWindow | null
  /** The same, once the one that is on its way has opened: its page may call before that. */
  settled(): Promise<DesktopWindow | null>
  /** Opens it, or answers the one that is there or on its way. */
  createWindow(): Promise<DesktopWindow>
}

export function createMainWindow(openAppWindow: AppWindowOpener): MainWindow {
  let window: DesktopWindow | null = null
  let opening: Promise<DesktopWindow> | null = null

  async function open(): Promise<DesktopWindow> {
    const opened = await openAppWindow({
      title: "Orvel",
      width: 1280,
      height: 860,
      minimumWidth: 940,
      minimumHeight: 600,
      hash: "/projets",
    })
    window = opened
    opened.onClosed(() => {
      window = null
    })
    void opened.whenReadyToShow().then(() => opened.show())
    return opened
  }

  return {
    current: () => window,
    settled: async () => (opening ? await opening : window),
    createWindow() {
      if (window) return Promise.resolve(window)
      opening ??= open().finally(() => {
        opening = null
      })
      return opening
    },
  }
}
