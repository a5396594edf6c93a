/*
 * Takes the application from its launch to its main window: the backend starts at once, the
 * platform is awaited, and a waiting window fills a long start. Two flags steer this: `quitting`
 * is looked at again after the long waits and stops the opening, while `opened` lets a second
 * launch create a window. Failures of the backend, the message box, the main window and the
 * updates are caught and logged, so that the steps after them still run.
 */
import { setTimeout as wait } from "node:timers/promises"
import type { DesktopWindow } from "#runtime/desktopRuntime.ts"
import { errorMessage } from "../errorMessage.ts"
import { poserLeMenu } from "../menu/applicationMenu.ts"
import { fermerAttente, ouvrirAttente } from "../windows/waitingWindow.ts"
import type { Desktop } from "./createDesktop.ts"

/** A backend that is there by then needs no waiting window, which would only flash by. */
const UNSEEN_WAIT = 300
const WAITING_LIMIT = 15_000

/**
 * Opens the application, whose backend starts together with the platform. No auxiliary step may prevent that: without
 * its menu, its mail or even its backend, the application opens and says what is missing.
 */
export async function openDesktop(desktop: Desktop, unseenWait = UNSEEN_WAIT): Promise<void> {
  const { runtime, launcher, fileGuard, mainWindow } = desktop
  const { application } = runtime
  let waiting: DesktopWindow | null = null
  let quitting = false
  let opened = false

  // Listened to before the first wait, so that a request to quit during the start isn't missed.
  application.on("willQuit", () => {
    quitting = true
  })
  application.on("secondInstance", () => {
    // Before the opening is over there may be nothing to show. The request is then dropped, since
    // the start opens the window itself.
    const window = mainWindow.current() ?? runtime.windows()[0] ?? waiting
    if (window && !window.isClosed()) {
      window.show()
      window.focus()
    } else if (opened) {
      reopen(desktop)
    }
  })

  // The failure becomes a value at once: it is looked at only after other waits, and a rejection
  // left alone until then would count as unhandled.
  const backendStarted = launcher.startBackend().then(
    () => null,
    (error: unknown) => ({ error }),
  )
  await application.whenReady()
  fileGuard.brancher(runtime, (address, resourceType) => {
    console.warn(`[fichiers] lecture locale refusée (${resourceType}) : ${address.slice(0, 200)}`)
  })
  poserLeMenu(runtime)

  // A backend that has failed isn't late either, as `backendStarted` resolves in both cases. With
  // 300 ms, one that settles after 200 gives false, and one that needs 2 s gives true.
  const isLate = await Promise.race([backendStarted.then(() => false), wait(unseenWait, true)])
  if (isLate && !quitting) waiting = await ouvrirAttente(runtime)
  const failure = await backendStarted
  // Stands before the look at the failure: quitting stops the backend, and that must not be told
  // as a breakdown.
  if (quitting) return
  if (failure) {
    console.error("[main] backend local non démarré:", failure.error)
    fermerAttente(waiting)
    await tellBackendFailure(desktop, failure.error)
  }

  await desktop.startMailBridges()
  if (quitting) return
  const window = await openMainWindow(desktop)
  opened = true
  if (window) {
    // Whichever comes first closes the waiting window, the main one being ready or the time limit,
    // so this may be called twice, or with null when there was none.
    void window.whenReadyToShow().then(() => fermerAttente(waiting))
    setTimeout(() => fermerAttente(waiting), WAITING_LIMIT).unref()
    armUpdates(desktop, window)
  } else {
    fermerAttente(waiting)
  }
  // Listened to only now, so that an activation during the start can't open a second main window.
  application.on("activate", () => {
    if (runtime.windows().length === 0) reopen(desktop)
  })
}

async function tellBackendFailure({ runtime }: Desktop, error: unknown): Promise<void> {
  const text = [
    "Le service local de Orvel n’a pas démarré : l’application va s’ouvrir, mais ses écrans afficheront « service indisponible ».",
    "Fermez Orvel, attendez quelques secondes, puis rouvrez-le. Si ce message revient, transmettez le détail ci-dessous à l’assistance.",
    `Détail technique : ${errorMessage(error)}`,
  ].join("\n\n")
  try {
    await runtime.dialogs.errorBox("Orvel n’a pas pu démarrer complètement", text)
  } catch (boxError) {
    console.error("[main] message d’erreur non affiché:", boxError)
  }
}

/** Without its main window the application would run unseen: it quits, except where the user can open one again. */
async function openMainWindow({ runtime, mainWindow }: Desktop): Promise<DesktopWindow | null> {
  try {
    return await mainWindow.createWindow()
  } catch (error) {
    console.error("[main] fenêtre principale non ouverte:", error)
    // On macOS the application may stay without windows, and "activate" opens one again.
    if (runtime.application.platform !== "darwin") runtime.application.quit()
    return null
  }
}

function reopen(desktop: Desktop): void {
  void openMainWindow(desktop)
}

function armUpdates({ updates }: Desktop, window: DesktopWindow): void {
  try {
    updates.initAutoUpdater(window)
  } catch (error) {
    console.error("[main] mise à jour automatique non armée:", error)
  }
}
