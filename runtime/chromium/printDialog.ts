import { pathToFileURL } from "node:url"
import type { ProtocolConnection } from "../browser/protocolConnection.ts"
import type { PageWindow } from "./pageWindow.ts"
import type { WindowBrowser } from "./windowBrowser.ts"

/** Shows a file in a window under the browser's print dialog, and tells whether the user printed it. */
export async function printWithDialog(
  browser: WindowBrowser,
  file: string,
): Promise<{ printed: boolean; reason: string | null }> {
  const window = await browser.openWindow({
    title: "Impression",
    width: 1000,
    height: 760,
    backgroundColour: "#ffffff",
    address: pathToFileURL(file).href,
    scripts: false,
  })
  try {
    await window.whenLoaded()
    return (await hasPrinted(window))
      ? { printed: true, reason: null }
      : { printed: false, reason: "cancelled" }
  } finally {
    window.close()
  }
}

/** Dialogs don't say whose they are: one opens at a time, and the new one is of whoever opens it. */
const knownDialogs = new Set<string>()
let lastOpening: Promise<void> = Promise.resolve()

async function hasPrinted({ connection, page, isClosed }: PageWindow): Promise<boolean> {
  let printed = false
  const opened = Promise.withResolvers<void>()
  const previousOpening = lastOpening
  lastOpening = opened.promise
  await previousOpening
  const stopLooking = connection.on("Target.targetInfoChanged", ({ targetInfo: { targetId, url } }) => {
    if (!url.startsWith("chrome://print") || knownDialogs.has(targetId)) return
    knownDialogs.add(targetId)
    stopLooking()
    opened.resolve()
    watchPrintDialog(connection, targetId, () => (printed = true)).catch((error: unknown) =>
      console.error("[impression] dialogue non suivi :", error),
    )
  })
  try {
    // Answers when the dialog closes.
    await page.send("Runtime.evaluate", { expression: "print()" })
  } catch (error) {
    // The user may close the window instead of its dialog.
    if (!isClosed()) throw error
  } finally {
    stopLooking()
    opened.resolve()
  }
  return printed
}

/** The dialog is a page of the browser. It alone knows what the user did, and says it by one call to the browser. */
const REPORT_PRINTING = `{
  const send = chrome.send
  chrome.send = (name, ...values) => {
    if (name === "doPrint") orvelPrinting("")
    return send.call(chrome, name, ...values)
  }
}`

async function watchPrintDialog(
  connection: ProtocolConnection,
  targetId: string,
  onPrinting: () => void,
): Promise<void> {
  const { sessionId } = await connection.send("Target.attachToTarget", { targetId, flatten: true })
  const dialog = connection.session(sessionId)
  dialog.on("Runtime.bindingCalled", onPrinting)
  // It may still be loading: every page that it becomes is asked.
  dialog.on("Runtime.executionContextCreated", ({ context }) =>
    dialog.tell("Runtime.evaluate", { expression: REPORT_PRINTING, contextId: context.id }),
  )
  dialog.tell("Runtime.enable")
  dialog.tell("Runtime.addBinding", { name: "orvelPrinting" })
}
