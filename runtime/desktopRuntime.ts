/**
 * What the desktop process asks of the platform, and nothing more. `runtime/chromium/` answers it with the browser
 * that the machine has; tests answer it with `runtime/testing/`. The shell imports these types only and receives the
 * runtime as an argument, so that another platform could take its place.
 */
export interface DesktopRuntime {
  readonly application: DesktopApplication
  readonly dialogs: NativeDialogs
  readonly protectedStorage: ProtectedStorage
  readonly system: SystemServices
  readonly channels: ChannelRegistry
  openWindow(options: WindowOptions): Promise<DesktopWindow>
  /** Open windows that carry the page bridge, oldest first. */
  windows(): DesktopWindow[]
  setMenu(menu: ApplicationMenu): void
  /** Judges every `file:` request of every window, print pages included, before it loads. */
  guardFileRequests(guard: FileRequestGuard): void
  /** Opens a file in a hidden page that runs no script, to print it. */
  openDocument(file: string): Promise<HiddenDocument>
}

export type FolderName = "userData" | "applicationData" | "temporary" | "logs" | "home" | "resources"

export interface DesktopApplication {
  readonly name: string
  readonly version: string
  /** True when running as installed (or as `./start` lays it out), false from the sources. */
  readonly packaged: boolean
  readonly platform: NodeJS.Platform
  folder(name: FolderName): string
  setUserDataFolder(path: string): void
  /** The lock belongs to the user-data folder. Without it, the first instance hears `secondInstance`. */
  takeSingleInstanceLock(): Promise<boolean>
  /** Resolves once windows can be opened. */
  whenReady(): Promise<void>
  /** Runs the `willQuit` listeners, closes what is open, then ends the process. */
  quit(): void
  on<Name extends keyof ApplicationEvents>(
    name: Name,
    listener: (event: ApplicationEvents[Name]) => void,
  ): void
}

export interface ApplicationEvents {
  secondInstance: undefined
  /** The last window with a page bridge has closed; the waiting window doesn't count. */
  allWindowsClosed: undefined
  activate: undefined
  willQuit: undefined
  pageProcessGone: { reason: string; exitCode?: number }
  childProcessGone: { type: string; reason: string; exitCode?: number }
}

export interface WindowOptions {
  title: string
  width: number
  height: number
  minimumWidth?: number
  minimumHeight?: number
  backgroundColour: string
  /** What the window shows: a `file:` or `data:` address. */
  address: string
  /** Source text of the page bridge; without it the page gets nothing from the desktop process. */
  bridgeScript?: string
  /** Read by the bridge script, as a command line would be. */
  pageArguments?: string[]
  scripts?: boolean
  frameless?: boolean
  resizable?: boolean
  navigation?: NavigationGuards
}

export interface NavigationGuards {
  /** Answers true to let the main frame go there. */
  mainFrame(address: string): boolean
  subFrame(address: string): boolean
  /** A link or script asked for another window; none ever opens. */
  newWindow(address: string): void
  subFrameLoadFailed(address: string, description: string): void
}

export interface DesktopWindow {
  readonly id: number
  isClosed(): boolean
  address(): string
  /** First paint done: the window can be shown without a flash. */
  whenReadyToShow(): Promise<void>
  show(): void
  /** Restores the window when it is minimised, and brings it to the front. */
  focus(): void
  close(): void
  onClosed(listener: () => void): void
  /** Pushes an event to the page's bridge; a closed window drops it. */
  send(event: string, payload: unknown): void
}

export interface ChannelRegistry {
  /** One handler a channel. A handler that throws fails the page's call with the error's message. */
  handle(channel: string, handler: (window: DesktopWindow, ...values: unknown[]) => unknown): void
}

/**
 * What the runtime hands to the bridge script inside the page, and to nothing else of the page. The script is the body
 * of a function whose one parameter is `port`.
 */
export interface BridgePort {
  readonly pageArguments: readonly string[]
  readonly platform: NodeJS.Platform
  request(channel: string, ...values: unknown[]): Promise<unknown>
  on(event: string, listener: (payload: unknown) => void): () => void
  /** The disk path of a file really dropped, pasted or picked; null for a file that the page made. */
  pathForFile(file: File): Promise<string | null>
  readZoomFactor(): number
  setZoomFactor(factor: number): void
  /** The only way to give the page something: defines a read-only global. */
  expose(name: string, value: object): void
}

export interface FileRequestGuard {
  allows(address: string): boolean
  refused(address: string, resourceType: string): void
}

export interface ApplicationMenu {
  menus: { label: string; entries: MenuEntry[] }[]
}
export type MenuEntry = { separator: true } | { role: string; label: string }

export interface NativeDialogs {
  saveFile(options: { title: string; fileName: string; parent?: DesktopWindow }): Promise<string | null>
  selectFolder(options: { title: string; parent?: DesktopWindow }): Promise<string | null>
  errorBox(title: string, text: string): Promise<void>
  /** Answers the index of the pressed button, or `cancelIndex`. */
  messageBox(options: {
    title: string
    text: string
    detail?: string
    buttons: string[]
    cancelIndex: number
    parent?: DesktopWindow
  }): Promise<number>
}

/** The user's keychain. Where the machine has none, `isAvailable` is false and the two others throw. */
export interface ProtectedStorage {
  isAvailable(): boolean
  encrypt(text: string): Buffer
  decrypt(bytes: Buffer): string
}

export interface SystemServices {
  /** Opens a file with the application that the system has for it; answers an error text, empty when it opened. */
  openPath(path: string): Promise<string>
  openExternal(address: string): Promise<void>
  localUser(): { username: string; hostname: string } | null
}

export interface PdfOptions {
  landscape: boolean
  pageSize: "A3" | "A4"
  preferDocumentPageSize: boolean
  printBackground: boolean
  marginsInInches: { top: number; bottom: number; left: number; right: number }
  headerTemplate?: string
  footerTemplate?: string
}

export interface HiddenDocument {
  toPdf(options: PdfOptions): Promise<Uint8Array>
  printers(): Promise<string[]>
  /** The system's print dialog; answers whether it printed, else the reason that it gave. */
  print(): Promise<{ printed: boolean; reason: string | null }>
  close(): Promise<void>
}
