/*
 * Assembles the desktop runtime from a browser, dialogs, an application and system services that
 * refer to one another. Those references sit inside callbacks, which must not run before every
 * constant is set: browser is built first, yet uses application and runtime. Calls from pages go
 * through one table of handlers. The end of a window or of the browser comes back as an
 * application event or as a quit.
 */
import * as path from "node:path"
import packageDescription from "../../package.json" with { type: "json" }
import type {
  ApplicationMenu,
  DesktopRuntime,
  DesktopWindow,
  FileRequestGuard,
  FolderName,
  NativeDialogs,
} from "../desktopRuntime.ts"
import { endPrintingBrowser } from "../printing/index.ts"
import { openPrintableDocument, type PrintableDocument } from "../printing/printableDocument.ts"
import { endIsolatedBrowsers } from "../reading/isolatedBrowser.ts"
import { createDialogs } from "../system/dialogs.ts"
import { findDialogTool } from "../system/dialogTools.ts"
import { holdParents } from "../system/parentDialogs.ts"
import { listPrinters } from "../system/printers.ts"
import { createProtectedStorage, systemKeychain, type Keychain } from "../system/protectedStorage.ts"
import { queuedDialogs } from "../system/queuedDialogs.ts"
import { createSystemServices } from "../system/systemServices.ts"
import { applicationFolders, applicationLayout, thisMachine } from "./applicationFolders.ts"
import { createDesktopApplication } from "./desktopApplication.ts"
import { drawnMenus, performRole } from "./menu/menuRoles.ts"
import type { PageWindow } from "./pageWindow.ts"
import { printWithDialog } from "./printDialog.ts"
import { createWindowBrowser } from "./windowBrowser.ts"

export interface ChromiumRuntimeOptions {
  name?: string
  /** Without a display: the same windows and bridge, seen by nobody. `ORVEL_HEADLESS=1` asks for it too. */
  headless?: boolean
  /**
   * Laid over this machine's folders name by name, so a partial record is enough.
   */
  folders?: Partial<Record<FolderName, string>>
  dialogs?: NativeDialogs
  keychain?: Keychain
  /**
   * Gets 0 at the end of quit and 1 after a failed start; process.exit does it when this is left
   * out.
   */
  exitProcess?(code: number): void
}

/**
 * In force until guardFileRequests puts another guard in its place.
 */
const EVERY_FILE: FileRequestGuard = { allows: () => true, refused() {} }

/** The desktop runtime over the Chromium, Chrome or Edge of this machine. */
export async function createChromiumRuntime(options: ChromiumRuntimeOptions = {}): Promise<DesktopRuntime> {
  const { platform, env: environment } = process
  const { productName, version } = packageDescription
  const { name = productName } = options
  const { packaged, resources } = applicationLayout(process.argv[1] ?? "", path)
  const handlers = new Map<string, (window: DesktopWindow, ...values: unknown[]) => unknown>()
  let menu: ApplicationMenu = { menus: [] }
  let fileGuard = EVERY_FILE

  // The option wins over ORVEL_DIALOG_ANSWERS, and the system's own tool comes last. The parent is
  // looked up among the browser's windows at each call, so one that is no longer listed gets no
  // message.
  const dialogs = holdParents(
    options.dialogs ??
      (environment.ORVEL_DIALOG_ANSWERS
        ? queuedDialogs(environment.ORVEL_DIALOG_ANSWERS)
        : createDialogs(() => findDialogTool(platform))),
    (parent, ignore) =>
      browser
        .windows()
        .find((window) => window === parent)
        ?.page.tell("Input.setIgnoreInputEvents", { ignore }),
  )

  const browser = createWindowBrowser({
    headless: options.headless ?? environment.ORVEL_HEADLESS === "1",
    // A function, because application doesn't exist yet at this point and setUserDataFolder may
    // still change the folder.
    profile: () => path.join(application.folder("userData"), "navigateur"),
    // This and fileGuard read their variable when called, since setMenu and guardFileRequests
    // replace the value.
    menus: () => drawnMenus(menu),
    fileGuard: () => fileGuard,
    answer(window, channel, values) {
      const handler = handlers.get(channel)
      if (!handler) throw new Error(`Fonction indisponible dans cette version (« ${channel} »).`)
      return handler(window, ...values)
    },
    performRole(role, window) {
      performRole(role, {
        window,
        setZoom: (factor) => browser.setZoom(window, factor),
        bringAllToFront: () => browser.windows().forEach((open) => open.focus()),
        showAbout: () => void dialogs.messageBox(aboutBox(name, version, window)),
        quit: application.quit,
      }).catch((error: unknown) => console.error(`[menu] « ${role} » sans effet :`, error))
    },
    // Only windows with a bridge script count. Closing another kind tells nothing, and one left
    // open doesn't hold back allWindowsClosed.
    onWindowClosed({ options: { bridgeScript } }) {
      if (bridgeScript !== undefined && runtime.windows().length === 0)
        application.tell("allWindowsClosed", undefined)
    },
    onPageGone: (event) => application.tell("pageProcessGone", event),
    // Both ways are harmless during a quit: a second quit returns at once, and tell drops
    // childProcessGone.
    onEnded(end) {
      // On macOS the menu bar is the browser's: its « Quitter » is the application's.
      if (end.reason === "clean-exit") application.quit()
      else application.tell("childProcessGone", { type: "browser", ...end })
    },
  })

  const application = createDesktopApplication({
    about: { name, version, packaged, platform },
    folders: { ...applicationFolders(thisMachine()), resources, ...options.folders },
    start: browser.start,
    // The console gets the reason even if no dialog can be shown. A dialog that fails is ignored,
    // so that the exit with code 1 still follows.
    async explainFailure(error) {
      const reason = error instanceof Error ? error.message : String(error)
      console.error(`[orvel] ${reason}`)
      await dialogs.errorBox("Orvel ne peut pas s’ouvrir", reason).catch(() => {})
    },
    async closeAll() {
      // Printing and reading have browsers of their own, which have to be ended here as well
      // before the process exits.
      await Promise.all([browser.close(), endPrintingBrowser(), endIsolatedBrowsers()])
    },
    exitProcess: options.exitProcess ?? ((code) => process.exit(code)),
  })

  const runtime: DesktopRuntime = {
    application,
    dialogs,
    protectedStorage: createProtectedStorage(options.keychain ?? systemKeychain()),
    system: createSystemServices(platform),
    channels: {
      handle(channel, handler) {
        // Without this, a second handler would silently replace the first in the map.
        if (handlers.has(channel)) throw new Error(`« ${channel} » a déjà un traitement.`)
        handlers.set(channel, handler)
      },
    },
    openWindow: browser.openWindow,
    // Callers see the same windows that onWindowClosed counts.
    windows: () => browser.windows().filter((window) => window.options.bridgeScript !== undefined),
    setMenu(wanted) {
      menu = wanted
    },
    guardFileRequests(guard) {
      fileGuard = guard
    },
    async openDocument(file) {
      // The print dialog lays the document out by itself: only a PDF needs the other browser.
      let laidOut: Promise<PrintableDocument> | null = null
      return {
        async toPdf(pdfOptions) {
          // The promise is kept, so several PDFs come from one layout, made with the guard in
          // force at the first call.
          laidOut ??= openPrintableDocument(file, fileGuard)
          return (await laidOut).toPdf(pdfOptions)
        },
        printers: () => listPrinters(platform),
        print: () => printWithDialog(browser, file),
        // Does nothing if toPdf was never called. A layout that failed becomes null here, so its
        // error reaches the caller of toPdf and not the one who closes.
        close: async () => (await laidOut?.catch(() => null))?.close(),
      }
    },
  }
  return runtime
}

function aboutBox(name: string, version: string, parent: PageWindow) {
  return {
    title: `À propos de ${name}`,
    text: name,
    detail: `Version ${version}`,
    buttons: ["Fermer"],
    cancelIndex: 0,
    parent,
  }
}
