/*
 * Starts the desktop application in a fixed order: output streams, browser runtime, user data
 * folder, then the check for an instance already running. Only the first instance goes on to
 * create and open the desktop.
 */
import { guardOutputStreams } from "./start-up/outputStreams.ts"
import { isFirstInstance } from "./start-up/singleInstance.ts"
import { settleUserDataFolder } from "./start-up/userDataFolder.ts"

guardOutputStreams(process)

/**
 * Imported dynamically because static imports are evaluated before the guard above has run.
 */
const { createChromiumRuntime } = await import("#runtime/chromium/index.ts")
const runtime = await createChromiumRuntime()
settleUserDataFolder(runtime.application)

if (await isFirstInstance(runtime.application)) {
  // Loaded while the browser starts.
  const { createDesktop } = await import("./start-up/createDesktop.ts")
  const { planClosing } = await import("./start-up/closeDesktop.ts")
  const { openDesktop } = await import("./start-up/openDesktop.ts")
  const { outliveErrors } = await import("./start-up/unexpectedErrors.ts")

  const desktop = createDesktop(runtime, process)
  planClosing(desktop, process)
  await openDesktop(desktop)
  outliveErrors(process, runtime.dialogs)
}
