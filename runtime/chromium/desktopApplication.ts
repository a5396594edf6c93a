/*
 * Holds the application's life cycle, with one start, one quit, a table of folders and a list of
 * listeners for each event. The parts passed in do the work of starting, closing and exiting.
 * Winning the instance lock starts the browser early, and once quitting has begun willQuit is the
 * one event still told.
 */
import type { ApplicationEvents, DesktopApplication, FolderName } from "../desktopRuntime.ts"
import { takeInstanceLock } from "./instanceLock.ts"

interface ApplicationParts {
  about: Pick<DesktopApplication, "name" | "version" | "packaged" | "platform">
  folders: Record<FolderName, string>
  /** Makes windows possible. */
  start(): Promise<void>
  /** Tells the user why the application can't open. */
  explainFailure(error: unknown): Promise<void>
  closeAll(): Promise<void>
  exitProcess(code: number): void
}

export interface ChromiumApplication extends DesktopApplication {
  tell<Name extends keyof ApplicationEvents>(name: Name, event: ApplicationEvents[Name]): void
}

export function createDesktopApplication(parts: ApplicationParts): ChromiumApplication {
  const { about, start, explainFailure, closeAll, exitProcess } = parts
  // A copy, so that setUserDataFolder leaves the caller's object alone.
  const folders = { ...parts.folders }
  const listeners = new Map<string, ((event: never) => void)[]>()
  let ready: Promise<void> | null = null
  let isQuitting = false

  async function becomeReady(): Promise<void> {
    try {
      await start()
    } catch (error) {
      await explainFailure(error)
      exitProcess(1)
      throw error
    }
  }
  // The promise is kept: the early start made by the lock and later callers share one start, and
  // its failure too.
  const whenReady = () => (ready ??= becomeReady())

  const application: ChromiumApplication = {
    ...about,
    folder: (name) => folders[name],
    setUserDataFolder(path) {
      folders.userData = path
    },
    async takeSingleInstanceLock() {
      // The folder is read at this moment, so setUserDataFolder has to be called before: a later
      // change doesn't move the lock.
      const isFirst = await takeInstanceLock(folders.userData, () =>
        application.tell("secondInstance", undefined),
      )
      // The browser starts while the desktop process loads the rest of itself.
      if (isFirst) whenReady().catch(() => {})
      return isFirst
    },
    whenReady,
    quit() {
      if (isQuitting) return
      // Set before willQuit is told, so a listener that calls quit again returns at once.
      isQuitting = true
      application.tell("willQuit", undefined)
      closeAll()
        .catch((error: unknown) => console.error("[orvel] fermeture incomplète :", error))
        .finally(() => exitProcess(0))
    },
    on(name, listener) {
      // A new array each time: a listener added while an event is told first hears the next one.
      listeners.set(name, [...(listeners.get(name) ?? []), listener])
    },
    tell(name, event) {
      // What happens to windows while we close them is no news.
      if (isQuitting && name !== "willQuit") return
      for (const listener of listeners.get(name) ?? []) listener(event as never)
    },
  }
  return application
}
