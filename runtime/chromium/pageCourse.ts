import type { ProtocolSession } from "../browser/protocolConnection.ts"
import type { WindowOptions } from "../desktopRuntime.ts"

/** Which page a window shows, and how far it has come. */
export interface PageCourse {
  address(): string
  ownsFrame(frameId: string): boolean
  /** True once for each page that we load ourselves: it is nobody's navigation. */
  takeOwnLoad(): boolean
  readonly loaded: Promise<void>
  /** Something of the page can be seen. */
  readonly painted: Promise<void>
  /** Whoever waits for a page that won't come any more stops waiting. */
  stop(): void
}

export function followPage(
  page: ProtocolSession,
  mainFrame: string,
  { address: firstAddress, navigation }: Pick<WindowOptions, "address" | "navigation">,
): PageCourse {
  const frames = new Set<string>()
  const loaded = Promise.withResolvers<void>()
  const painted = Promise.withResolvers<void>()
  let address = firstAddress
  let isOwnLoad = true
  // A new window first holds an empty page, which loads and idles too.
  let hasArrived = false
  let hasLoaded = false

  page.on("Page.frameAttached", ({ frameId }) => frames.add(frameId))
  page.on("Page.frameDetached", ({ frameId }) => frames.delete(frameId))
  page.on("Page.navigatedWithinDocument", ({ frameId, url }) => {
    if (frameId === mainFrame) address = url
  })
  page.on("Page.frameNavigated", ({ frame }) => {
    if (frame.id !== mainFrame) return
    hasArrived = true
    const reached = frame.url + (frame.urlFragment ?? "")
    // Pages that come from memory load without a request that could be judged: the window goes back at once.
    const wasJudged = /^(file|https?|chrome-error):/.test(reached) || reached === firstAddress
    if (wasJudged || (navigation?.mainFrame(reached) ?? true)) {
      address = reached
    } else {
      isOwnLoad = true
      page.tell("Page.navigate", { url: address })
    }
  })
  page.on("Page.loadEventFired", () => {
    if (!hasArrived) return
    hasLoaded = true
    loaded.resolve()
  })
  page.on("Page.lifecycleEvent", ({ name }) => {
    if ((hasArrived && name === "firstContentfulPaint") || (hasLoaded && name === "networkIdle"))
      painted.resolve()
  })
  page.tell("Page.enable")
  page.tell("Page.setLifecycleEventsEnabled", { enabled: true })

  return {
    address: () => address,
    ownsFrame: (frameId) => frames.has(frameId),
    takeOwnLoad() {
      const wasOwn = isOwnLoad
      isOwnLoad = false
      return wasOwn
    },
    loaded: loaded.promise,
    painted: painted.promise,
    stop() {
      loaded.resolve()
      painted.resolve()
    },
  }
}
