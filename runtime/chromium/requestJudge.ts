import type { Protocol } from "devtools-protocol"
import type { ProtocolConnection } from "../browser/protocolConnection.ts"
import type { FileRequestGuard, NavigationGuards } from "../desktopRuntime.ts"

/** A window as its requests are judged. */
export interface JudgedWindow {
  /** Also the identifier of its main frame. */
  readonly targetId: string
  readonly navigation: NavigationGuards | undefined
  ownsFrame(frameId: string): boolean
  /** Once the page's scripts of ours are in place. */
  whenEquipped(): Promise<unknown>
  /** True once for each page that we load ourselves: it is nobody's navigation. */
  takeOwnLoad(): boolean
}

interface Judges {
  fileGuard(): FileRequestGuard
  windows(): JudgedWindow[]
  /** Answers whether the frame belongs to a window that a page tried to open, and deals with it. */
  refuseNewWindow(frameId: string, address: string): boolean
}

type PausedRequest = Protocol.Fetch.RequestPausedEvent

/** Every local file, and every page that a frame goes to; other requests never wait for us. */
const JUDGED_REQUESTS: Protocol.Fetch.RequestPattern[] = [
  { urlPattern: "file://*" },
  { urlPattern: "http*", resourceType: "Document" },
  { urlPattern: "http*", resourceType: "Document", requestStage: "Response" },
]

/** Holds the browser's requests until the application's guards have judged them. */
export function judgeRequests(connection: ProtocolConnection, judges: Judges): void {
  connection.on("Fetch.requestPaused", async (request) => {
    const { requestId, frameId } = request
    if (!isAllowed(request, judges))
      return connection.tell("Fetch.failRequest", { requestId, errorReason: "Aborted" })
    // A page that arrived any sooner would run without its bridge.
    await judges
      .windows()
      .find(({ targetId }) => targetId === frameId)
      ?.whenEquipped()
    connection.tell("Fetch.continueRequest", { requestId })
  })
  connection.tell("Fetch.enable", { patterns: JUDGED_REQUESTS })
}

function isAllowed(paused: PausedRequest, judges: Judges): boolean {
  try {
    if (paused.responseErrorReason) reportFailure(paused, judges)
    if (paused.responseErrorReason || paused.responseStatusCode !== undefined) return true
    return mayReadFile(paused, judges.fileGuard()) && mayNavigate(paused, judges)
  } catch (error) {
    console.error("[navigation] demande refusée, faute d’avoir pu être jugée :", error)
    return false
  }
}

function mayReadFile({ request, resourceType }: PausedRequest, guard: FileRequestGuard): boolean {
  if (!request.url.startsWith("file:") || guard.allows(request.url)) return true
  guard.refused(request.url, resourceType)
  return false
}

function mayNavigate({ request, resourceType, frameId }: PausedRequest, judges: Judges): boolean {
  if (resourceType !== "Document") return true
  const address = request.url + (request.urlFragment ?? "")
  if (judges.refuseNewWindow(frameId, address)) return false
  const window = judges.windows().find(({ targetId }) => targetId === frameId)
  if (window) return window.takeOwnLoad() || (window.navigation?.mainFrame(address) ?? true)
  return guardsOfFrame(frameId, judges)?.subFrame(address) ?? true
}

function reportFailure({ request, frameId, responseErrorReason }: PausedRequest, judges: Judges): void {
  if (judges.windows().some(({ targetId }) => targetId === frameId)) return
  const description = FAILURES[responseErrorReason!] ?? responseErrorReason!
  guardsOfFrame(frameId, judges)?.subFrameLoadFailed(request.url, description)
}

/** The browser doesn't tell whose the frames inside another site's frame are: any guarded window answers for them. */
function guardsOfFrame(frameId: string, judges: Judges): NavigationGuards | undefined {
  const windows = judges.windows().filter(({ navigation }) => navigation)
  return (windows.find((window) => window.ownsFrame(frameId)) ?? windows[0])?.navigation
}

const FAILURES: Partial<Record<Protocol.Network.ErrorReason, string>> = {
  Failed: "connexion impossible",
  ConnectionRefused: "connexion refusée",
  ConnectionReset: "connexion interrompue",
  ConnectionClosed: "connexion interrompue",
  TimedOut: "délai dépassé",
}
