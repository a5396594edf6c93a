/*
 * Starts the browser on the application's profile, opens windows in it and follows them until they
 * close. openWindow queues behind earlier openings, has the browser launched if none is running,
 * then sets awaited and asks for a window. The browser answers with an attached target, which
 * receivePage turns into a PageWindow and hands back through awaited. Targets are held until told
 * to run, so a window is registered before its page starts. When the browser ends, running is
 * cleared and the next opening launches another.
 */
import type { Protocol } from "devtools-protocol"
import { findBrowser } from "../browser/findBrowser.ts"
import { launchBrowser, type BrowserEnd, type RunningBrowser } from "../browser/launchBrowser.ts"
import type { ProtocolConnection, ProtocolSession } from "../browser/protocolConnection.ts"
import type { DesktopWindow, FileRequestGuard, WindowOptions } from "../desktopRuntime.ts"
import { prepareProfile } from "./browserProfile.ts"
import { openWindowByCommand } from "./commandWindow.ts"
import { loadCompanion, writeCompanion, type Companion } from "./companionExtension.ts"
import type { DrawnMenu } from "./menu/menuRoles.ts"
import { createBytesServer } from "./page/bytesServer.ts"
import { readScreenScale } from "./page/screenScale.ts"
import { createPageWindow, type PageWindow } from "./pageWindow.ts"
import { judgeRequests } from "./requestJudge.ts"
import { createUnwantedWindows } from "./unwantedWindows.ts"
import { setWindowSize } from "./windowBounds.ts"
import { startGuardedWorker } from "./workerFiles.ts"

/**
 * The functions are called when their answer is needed, not at creation: profile at a launch,
 * menus for a new window, fileGuard as a request is judged. What they return may therefore change
 * in the meantime.
 */
interface WindowBrowserOptions {
  headless: boolean
  profile(): string
  menus(): DrawnMenu[]
  fileGuard(): FileRequestGuard
  answer(window: DesktopWindow, channel: string, values: unknown[]): unknown
  performRole(role: string, window: PageWindow): void
  onWindowClosed(window: PageWindow): void
  onPageGone(event: { reason: string; exitCode?: number }): void
  /** Not told of an end that `close` asked for. */
  onEnded(end: BrowserEnd): void
}

export interface WindowBrowser {
  start(): Promise<void>
  openWindow(options: WindowOptions): Promise<PageWindow>
  setZoom(window: PageWindow, factor: number): void
  /** Every open window, oldest first. */
  windows(): PageWindow[]
  close(): Promise<void>
}

interface Running {
  browser: RunningBrowser
  /** Missing where a company forbids extensions. */
  companion: Companion | null
}

const WINDOW_SWITCHES = [
  // The interface's scripts are modules, which a page from a file may not load otherwise. The file guard sets the limits.
  "--allow-file-access-from-files",
  "--enable-unsafe-extension-debugging",
  "--class=Orvel",
]

const CLOSING_PATIENCE_MS = 3000

/** The browser that shows the application's windows: started once, and again if a window is wanted after its end. */
export function createWindowBrowser(options: WindowBrowserOptions): WindowBrowser {
  // A promise rather than a value, so that callers who come during the launch share it instead of
  // starting a second browser on the same profile.
  let running: Promise<Running> | null = null
  let windows: PageWindow[] = []
  let lastWindow = 0
  let isClosing = false
  // Read through the first window's page and shared by the later ones.
  let screenScale: Promise<number> | null = null
  /** The window being opened, one at a time: the next page that the browser shows us is its page. */
  let awaited: { options: WindowOptions; taken: PromiseWithResolvers<PageWindow> } | null = null
  // Tail of the queue of openings; it never rejects.
  let opening: Promise<unknown> = Promise.resolve()
  // Filled only for windows opened through the companion. The entry goes with its window, so
  // forget has nothing to remove here.
  const tabs = new WeakMap<PageWindow, number>()
  const bytesServer = createBytesServer()

  const unwantedWindows = createUnwantedWindows((address, openerId) => {
    // When the opener is unknown or already closed, the oldest open window's guards are told
    // instead.
    const opener = windows.find(({ targetId }) => targetId === openerId) ?? windows[0]
    opener?.navigation?.newWindow(address)
  })

  function start(): Promise<Running> {
    // A failed launch is forgotten, so the next call tries again rather than getting the same
    // error back.
    running ??= launch().catch((error: unknown) => {
      running = null
      throw error
    })
    return running
  }

  async function launch(): Promise<Running> {
    const executable = findBrowser()
    if (!options.headless) requireDisplay(process.platform, process.env)
    const profile = options.profile()
    await prepareProfile(profile)
    // Written before the launch, because the browser is given the folder as a switch.
    const companionFolder = writeCompanion(profile)
    const browser = launchBrowser({
      executable,
      profile,
      headless: options.headless,
      switches: [...WINDOW_SWITCHES, `--load-extension=${companionFolder}`],
    })
    const { connection } = browser
    // The handlers must be in place before the companion loads: its worker's session, which
    // loadCompanion is given, comes through them.
    const workerStarted = watchTargets(connection)
    judgeRequests(connection, {
      fileGuard: options.fileGuard,
      // Asked anew for each request, as forget replaces the array: the array itself, passed here,
      // would go out of date at the first closed window.
      windows: () => windows,
      refuseNewWindow: unwantedWindows.refuse,
    })
    // Dictation asks for the microphone when the user presses its button: that is the question.
    connection.tell("Browser.setPermission", {
      permission: { name: "microphone" },
      setting: "granted",
      origin: "file://",
    })
    // If the companion fails while the browser still answers, the launch succeeds with null:
    // windows then open by command and setZoom does nothing.
    const companion = await loadCompanion(connection, companionFolder, workerStarted).catch(
      async (error: unknown) => {
        // Whether it is the browser that doesn't answer, or the company that forbids extensions.
        const isRunning = await connection.send("Browser.getVersion").catch(() => null)
        if (!isRunning) throw new Error(`Le navigateur de ce poste ne démarre pas : ${executable}`)
        console.warn("[fenêtres] ouverture simplifiée, sans réglage du zoom :", error)
        return null
      },
    )
    void browser.ended.then((end) => {
      // Cleared before onEnded is told, so that a window wanted from there gets a new browser and
      // not the ended one.
      running = null
      if (!isClosing) options.onEnded(end)
      for (const window of windows) window.markClosed()
    })
    return { browser, companion }
  }

  function watchTargets(connection: ProtocolConnection): Promise<ProtocolSession> {
    const companionWorker = Promise.withResolvers<ProtocolSession>()
    // Both commands at the end of this function make the browser report targets, so the handlers
    // are registered first.
    connection.on("Target.attachedToTarget", ({ sessionId, targetInfo }) => {
      const session = connection.session(sessionId)
      if (targetInfo.type === "page") {
        receivePage(connection, session, targetInfo)
      } else if (targetInfo.type === "shared_worker") {
        void startGuardedWorker(connection, session, "")
      } else {
        // Used any sooner, the worker dies of it.
        session.on("Inspector.workerScriptLoaded", () => companionWorker.resolve(session))
        session.tell("Runtime.runIfWaitingForDebugger")
      }
    })
    connection.on("Target.detachedFromTarget", ({ targetId }) => {
      // Covers a page that goes away by whatever means, also when nobody here asked for it to
      // close.
      windows.find((window) => window.targetId === targetId)?.markClosed()
    })
    connection.on("Target.targetCrashed", ({ targetId, status, errorCode }) => {
      // Crashes of workers and of unwanted windows are not reported as the loss of a page.
      if (windows.some((window) => window.targetId === targetId))
        options.onPageGone({ reason: status, exitCode: errorCode })
    })
    connection.tell("Target.setDiscoverTargets", { discover: true })
    // New targets wait until Runtime.runIfWaitingForDebugger is sent: a branch above that forgot
    // it would leave its page or worker frozen. The filter admits three types, so the last branch
    // above handles service workers.
    connection.tell("Target.setAutoAttach", {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: "page" }, { type: "service_worker" }, { type: "shared_worker" }],
    })
    return companionWorker.promise
  }

  // Sorts a new page into one of three kinds: the browser's own, left alone; unwanted, handed to
  // unwantedWindows; or the awaited one, which becomes a window. All three are let start.
  function receivePage(
    connection: ProtocolConnection,
    page: ProtocolSession,
    target: Protocol.Target.TargetInfo,
  ): void {
    const letStart = () => page.tell("Runtime.runIfWaitingForDebugger")
    if (isOfTheBrowser(target.url)) return letStart()
    // The awaited page has no opener and no chrome: address. Without an opening under way, any
    // page that isn't the browser's own is unwanted too.
    if (!awaited || target.openerId || target.url.startsWith("chrome:")) {
      unwantedWindows.take(connection, target)
      // An unwanted page has to run in order to ask for its address, which is what the guards are
      // told when it is refused.
      return letStart()
    }
    const { options: windowOptions, taken } = awaited
    // Cleared at once, so that a second page can't be taken for the same opening.
    awaited = null
    lastWindow += 1
    const window = createPageWindow({
      id: lastWindow,
      targetId: target.targetId,
      page,
      connection,
      options: windowOptions,
      services: {
        menus: options.menus(),
        screenScale: (screenScale ??= readScreenScale(page)),
        bytesServer,
        answer: options.answer,
        setZoom,
        performRole: options.performRole,
      },
      onClosed: forget,
    })
    // Must come before letStart: requests are matched to windows by targetId, and a page unknown
    // here would not be judged as a main frame.
    windows.push(window)
    taken.resolve(window)
    letStart()
  }

  /** The print dialog, and the developer tools where the menu offers them. */
  function isOfTheBrowser(address: string): boolean {
    const offersTools = options
      .menus()
      .some(({ entries }) => entries.some((entry) => "role" in entry && entry.role === "toggleDevTools"))
    return address.startsWith("chrome://print") || (offersTools && address.startsWith("devtools:"))
  }

  function forget(window: PageWindow): void {
    // Makes a new array instead of changing the old one, so a loop that is closing windows skips
    // none when this runs in the middle of it.
    windows = windows.filter((open) => open !== window)
    options.onWindowClosed(window)
  }

  // Must not run twice at the same time, since awaited holds a single window; openWindow's queue
  // sees to that.
  async function openOne(windowOptions: WindowOptions): Promise<PageWindow> {
    const { companion } = await start()
    const taken = Promise.withResolvers<PageWindow>()
    // Set after the launch, so a page that the browser shows while starting isn't taken for the
    // window, and before the request, so the page can't arrive unexpected.
    awaited = { options: windowOptions, taken }
    const { address, width, height } = windowOptions
    if (!companion) {
      const [window] = await Promise.all([taken.promise, openWindowByCommand(options.profile(), address)])
      // The command takes an address but no size, so the size is set once the window exists.
      await setWindowSize(window.connection, window.targetId, { width, height })
      return window
    }
    // The page may attach before or after the companion answers, so both are awaited together.
    const [window, { tabId }] = await Promise.all([
      taken.promise,
      companion.openWindow({ address, width, height }),
    ])
    tabs.set(window, tabId)
    return window
  }

  function setZoom(window: PageWindow, factor: number): void {
    const tabId = tabs.get(window)
    // Without a tab there is nothing to zoom: the window was opened by command, or its companion
    // hasn't answered yet.
    if (tabId === undefined) return
    start()
      .then(({ companion }) => companion?.setZoom(tabId, factor))
      .catch((error: unknown) => {
        // A window that closes while its zoom is being set makes this fail, which isn't worth a
        // message.
        if (!window.isClosed()) console.error("[fenêtres] zoom non réglé :", error)
      })
  }

  return {
    start: async () => void (await start()),
    openWindow(windowOptions) {
      const opened = opening.then(() => openOne(windowOptions))
      // The caller gets the failure through opened; the queue swallows it, or one failed opening
      // would block all later ones.
      opening = opened.catch(() => {})
      return opened
    },
    setZoom,
    // A copy, so that callers can neither change the list nor hold the one in use.
    windows: () => [...windows],
    async close() {
      isClosing = true
      // Waits for a launch still under way, so that its browser is closed too. With none running,
      // or a failed launch, there is nothing to close.
      const browser = (await running?.catch(() => null))?.browser
      // Closed one by one, pages get to save what they save on leaving; a browser that ends doesn't let them.
      if (browser) await closeWindows(windows)
      await browser?.close()
    },
  }
}

/**
 * Asks all the windows to close and waits until they have, or for 3000 ms at most: a page that
 * doesn't go can't keep the application from quitting.
 */
async function closeWindows(windows: PageWindow[]): Promise<void> {
  // Listeners come before the calls to close, or a window that closes at once would be missed and
  // the full delay spent.
  const closed = windows.map((window) => new Promise<void>((resolve) => window.onClosed(resolve)))
  for (const window of windows) window.close()
  // Unreferenced, so the timer alone doesn't keep the process alive once the windows have closed.
  const impatience = new Promise((resolve) => setTimeout(resolve, CLOSING_PATIENCE_MS).unref())
  await Promise.race([Promise.all(closed), impatience])
}

/**
 * On Linux, fails early with a readable message when neither DISPLAY nor WAYLAND_DISPLAY is set;
 * one of them is enough. Headless launches skip this check.
 */
function requireDisplay(platform: NodeJS.Platform, environment: NodeJS.ProcessEnv): void {
  if (platform !== "linux" || environment.DISPLAY || environment.WAYLAND_DISPLAY) return
  throw new Error("Orvel a besoin d’un écran. Pour s’en passer, lancez-le avec ORVEL_HEADLESS=1.")
}
