/*
 * Plays the whole desktop runtime in memory: requests are recorded in public fields, and replies
 * come from `answers`, read at the moment of each request. Listeners and channel handlers are kept
 * in maps, which `fire` and `call` look up to play the platform and the pages. Windows track their
 * own closing and report it back, so that closing the last one fires `allWindowsClosed` and
 * quitting closes them all. Readiness and first paint are promises that resolve at once unless the
 * options leave them to the test.
 */
import type {
  ApplicationEvents,
  ApplicationMenu,
  DesktopRuntime,
  DesktopWindow,
  FileRequestGuard,
  FolderName,
  HiddenDocument,
  NativeDialogs,
  WindowOptions,
} from "../desktopRuntime.ts"

/**
 * The runtime without a browser. Tests read what was asked of it in its recorded fields, and play the user and the
 * platform with `fire`, `call` and the answers given at its making.
 */
export interface FakeRuntime extends DesktopRuntime {
  /** Every window ever opened, closed ones included. */
  readonly openedWindows: FakeWindow[]
  /**
   * Closed documents stay listed with `closed` set, so a test can check that each one was
   * released.
   */
  readonly openedDocuments: FakeDocument[]
  readonly shownDialogs: { kind: keyof NativeDialogs; options: unknown }[]
  readonly openedPaths: string[]
  /** What the next dialogs, openings and prints answer; a test changes it as it goes. */
  readonly answers: FakeAnswers
  menu: ApplicationMenu | null
  fileGuard: FileRequestGuard | null
  /**
   * Set by the first `quit` and never cleared.
   */
  hasQuit: boolean
  /** Plays an event of the platform. */
  fire<Name extends keyof ApplicationEvents>(name: Name, event: ApplicationEvents[Name]): void
  /** Plays a page's call: the channel's handler runs with this window and these values. */
  call(window: DesktopWindow, channel: string, ...values: unknown[]): Promise<unknown>
  becomeReady(): void
}

export interface FakeWindow extends DesktopWindow {
  readonly options: WindowOptions
  /**
   * Holds only what was sent while the window was open.
   */
  readonly sent: { event: string; payload: unknown }[]
  readonly title: string
  shown: boolean
  focusCount: number
  /** Plays the first paint; without `windowsPaintAtOnce` a window waits for it. */
  paint(): void
}

export interface FakeDocument {
  readonly file: string
  closed: boolean
}

export interface FakeAnswers {
  saveFile: string | null
  selectFolder: string | null
  /**
   * The index of the pressed button; null gives up, which answers with the dialog's own cancel
   * index.
   */
  messageBox: number | null
  openPath: string
  localUser: { username: string; hostname: string } | null
  pdf: Uint8Array
  printers: string[]
  print: { printed: boolean; reason: string | null }
}

export interface FakeRuntimeOptions {
  /** Real folders, for what the shell writes; the others get a path that exists nowhere. */
  folders?: Partial<Record<FolderName, string>>
  /**
   * Merged over the defaults field by field, so a test names only the answers it cares about.
   */
  answers?: Partial<FakeAnswers>
  platform?: NodeJS.Platform
  packaged?: boolean
  version?: string
  /** False: `becomeReady` decides. */
  readyAtOnce?: boolean
  /** False: `paint` decides. */
  windowsPaintAtOnce?: boolean
  /**
   * False makes the storage unavailable, and both `encrypt` and `decrypt` throw. Left out, it
   * counts as true.
   */
  keychain?: boolean
}

export function createFakeRuntime(options: FakeRuntimeOptions = {}): FakeRuntime {
  // A copy, so that `setUserDataFolder` doesn't alter the options object of the test.
  const folders: Partial<Record<FolderName, string>> = { ...options.folders }
  const listeners = new Map<string, ((event: never) => void)[]>()
  const handlers = new Map<string, (window: DesktopWindow, ...values: unknown[]) => unknown>()
  const ready = Promise.withResolvers<void>()

  const runtime: FakeRuntime = {
    openedWindows: [],
    openedDocuments: [],
    shownDialogs: [],
    openedPaths: [],
    answers: {
      saveFile: null,
      selectFolder: null,
      messageBox: null,
      openPath: "",
      localUser: { username: "claire", hostname: "poste-claire" },
      pdf: new TextEncoder().encode("%PDF-1.7"),
      printers: ["Bureau"],
      print: { printed: true, reason: null },
      ...options.answers,
    },
    menu: null,
    fileGuard: null,
    hasQuit: false,

    fire(name, event) {
      // Listeners run synchronously in the order they were added. An event without listeners does
      // nothing.
      for (const listener of listeners.get(name) ?? []) listener(event as never)
    },
    async call(window, channel, ...values) {
      const handler = handlers.get(channel)
      // A call to a channel that nobody handles rejects, so a misspelt name can't pass unnoticed.
      if (!handler) throw new Error(`Aucun traitement pour « ${channel} ».`)
      return await handler(window, ...values)
    },
    becomeReady() {
      ready.resolve()
    },

    application: {
      name: "Orvel",
      version: options.version ?? "1.0.0",
      packaged: options.packaged ?? true,
      platform: options.platform ?? "linux",
      folder: (name) => folders[name] ?? `/orvel-sans-disque/${name}`,
      setUserDataFolder(path) {
        folders.userData = path
      },
      takeSingleInstanceLock: async () => true,
      whenReady: () => ready.promise,
      quit() {
        // `hasQuit` is set before anything is fired, so a listener that calls `quit` again returns
        // here instead of looping.
        if (runtime.hasQuit) return
        runtime.hasQuit = true
        // Fired before the windows close, so listeners still find them open.
        runtime.fire("willQuit", undefined)
        for (const window of runtime.openedWindows) window.close()
      },
      on(name, listener) {
        // Builds a new array rather than adding to the old one: a listener registered while an
        // event is being fired isn't called for that same event.
        listeners.set(name, [...(listeners.get(name) ?? []), listener])
      },
    },

    channels: {
      handle(channel, handler) {
        // One handler per channel: a second registration throws instead of silently replacing the
        // first.
        if (handlers.has(channel)) throw new Error(`« ${channel} » a déjà un traitement.`)
        handlers.set(channel, handler)
      },
    },

    async openWindow(windowOptions) {
      // Closed windows stay in the list, so its length gives ids that are never reused: 1, 2, 3
      // and so on.
      const window = createFakeWindow(runtime.openedWindows.length + 1, windowOptions, () => {
        // Runs after the window is marked closed, so `windows()` no longer counts it. A window
        // without a bridge script never triggers the event, and neither does any closing caused by
        // `quit`.
        if (windowOptions.bridgeScript === undefined || runtime.hasQuit) return
        if (runtime.windows().length === 0) runtime.fire("allWindowsClosed", undefined)
      })
      if (options.windowsPaintAtOnce ?? true) window.paint()
      runtime.openedWindows.push(window)
      return window
    },
    // A window counts when its bridge script is defined, even if empty. Others appear only in
    // `openedWindows`.
    windows: () =>
      runtime.openedWindows.filter(
        (window) => !window.isClosed() && window.options.bridgeScript !== undefined,
      ),
    setMenu(menu) {
      runtime.menu = menu
    },
    guardFileRequests(guard) {
      runtime.fileGuard = guard
    },

    async openDocument(file): Promise<HiddenDocument> {
      const document: FakeDocument = { file, closed: false }
      runtime.openedDocuments.push(document)
      return {
        // Answers are read when each method is called, so a test can change them while the
        // document is open.
        toPdf: async () => runtime.answers.pdf,
        printers: async () => runtime.answers.printers,
        print: async () => runtime.answers.print,
        async close() {
          document.closed = true
        },
      }
    },

    dialogs: {
      async saveFile(dialog) {
        runtime.shownDialogs.push({ kind: "saveFile", options: dialog })
        return runtime.answers.saveFile
      },
      async selectFolder(dialog) {
        runtime.shownDialogs.push({ kind: "selectFolder", options: dialog })
        return runtime.answers.selectFolder
      },
      async errorBox(title, text) {
        runtime.shownDialogs.push({ kind: "errorBox", options: { title, text } })
      },
      async messageBox(dialog) {
        runtime.shownDialogs.push({ kind: "messageBox", options: dialog })
        // `??` keeps index 0 as a real answer; only null falls back to the cancel index.
        return runtime.answers.messageBox ?? dialog.cancelIndex
      },
    },

    protectedStorage: {
      isAvailable: () => options.keychain ?? true,
      encrypt(text) {
        if (options.keychain === false) throw new Error("Ce poste n’a pas de trousseau.")
        // A reversible change that keeps stored bytes different from the text: `A` is 0x41 and
        // becomes 0x1b, and the same operation in `decrypt` gives 0x41 back.
        return Buffer.from(text, "utf8").map((byte) => byte ^ 0x5a) as Buffer
      },
      decrypt(bytes) {
        if (options.keychain === false) throw new Error("Ce poste n’a pas de trousseau.")
        return Buffer.from(bytes.map((byte) => byte ^ 0x5a)).toString("utf8")
      },
    },

    system: {
      async openPath(path) {
        runtime.openedPaths.push(path)
        return runtime.answers.openPath
      },
      async openExternal() {},
      localUser: () => runtime.answers.localUser,
    },
  }
  // The promise stays resolved, so a `whenReady` awaited later still passes.
  if (options.readyAtOnce ?? true) runtime.becomeReady()
  return runtime
}

function createFakeWindow(id: number, options: WindowOptions, afterClosed: () => void): FakeWindow {
  // Resolving it again has no effect, so `paint` may be called several times.
  const painted = Promise.withResolvers<void>()
  const closedListeners: (() => void)[] = []
  let closed = false
  const window: FakeWindow = {
    id,
    options,
    sent: [],
    title: options.title,
    shown: false,
    focusCount: 0,
    paint: () => painted.resolve(),
    isClosed: () => closed,
    address: () => (closed ? "" : options.address),
    whenReadyToShow: () => painted.promise,
    show() {
      window.shown = true
    },
    focus() {
      window.focusCount += 1
    },
    close() {
      // Closing twice must not run the listeners again. The flag is set before they run, so one
      // that calls `close` ends here too.
      if (closed) return
      closed = true
      for (const listener of closedListeners) listener()
      // Last, once the window's own listeners have run: it may fire `allWindowsClosed`, whose
      // listeners may quit.
      afterClosed()
    },
    onClosed(listener) {
      closedListeners.push(listener)
    },
    send(event, payload) {
      if (!closed) window.sent.push({ event, payload })
    },
  }
  return window
}
