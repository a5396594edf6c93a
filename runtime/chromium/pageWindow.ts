/*
 * Ties one browser page to the window object that the runtime holds. The page's course is followed
 * first, then equipping starts without being waited for, and the channel it yields carries events
 * and new screen scales to the page. Closing is only requested here: the window counts as closed
 * once markClosed is called, which also releases whoever waits for loading or painting.
 */
import { closeTarget } from "../browser/closeTarget.ts"
import type { ProtocolConnection, ProtocolSession } from "../browser/protocolConnection.ts"
import type { DesktopWindow, WindowOptions } from "../desktopRuntime.ts"
import { measureScreenScale } from "./page/screenScale.ts"
import type { PageChannel } from "./page/pageChannel.ts"
import { followPage } from "./pageCourse.ts"
import { equipPage, type PageServices } from "./pageEquipment.ts"
import type { JudgedWindow } from "./requestJudge.ts"
import { correctWindowSize } from "./windowBounds.ts"

export interface PageWindow extends DesktopWindow, JudgedWindow {
  readonly connection: ProtocolConnection
  readonly page: ProtocolSession
  readonly options: WindowOptions
  whenLoaded(): Promise<void>
  /** The browser has closed it, whoever asked. */
  markClosed(): void
}

interface NewPage {
  id: number
  /** Also the identifier of its main frame. */
  targetId: string
  page: ProtocolSession
  connection: ProtocolConnection
  options: WindowOptions
  services: PageServices
  /** After the window's own listeners. */
  onClosed(window: PageWindow): void
}

const RESIZE_PAUSE_MS = 300

export function createPageWindow(newPage: NewPage): PageWindow {
  const { id, targetId, page, connection, options, services, onClosed } = newPage
  // Also enables the page's events, on which the title and the resize listener below depend.
  const course = followPage(page, targetId, options)
  const closedListeners: (() => void)[] = []
  let isClosed = false
  let channel: PageChannel | null = null

  const window: PageWindow = {
    id,
    targetId,
    connection,
    page,
    options,
    navigation: options.navigation,
    ownsFrame: course.ownsFrame,
    takeOwnLoad: course.takeOwnLoad,
    // Resolves even when equipping fails, since the rejection is swallowed below.
    whenEquipped: () => equipped,
    whenLoaded: () => course.loaded,
    whenReadyToShow: () => course.painted,
    isClosed: () => isClosed,
    address: () => (isClosed ? "" : course.address()),
    // The browser shows a window as it opens it, in its background colour.
    show() {},
    focus: () => page.tell("Page.bringToFront"),
    close: () => void closeTarget(connection, targetId),
    onClosed: (listener) => void closedListeners.push(listener),
    // Events sent before the channel opens, or to a page without a bridge, are dropped, not
    // queued.
    send: (event, payload) => channel?.deliver({ kind: "event", event, payload }),
    markClosed() {
      // A second call does nothing, so listeners run once; they already find isClosed true.
      if (isClosed) return
      isClosed = true
      course.stop()
      for (const listener of closedListeners) listener()
      onClosed(window)
    },
  }

  // A page closed in the meantime has nothing to be equipped with.
  const equipped = equipPage(window, services).then(
    (opened) => {
      channel = opened
    },
    () => {},
  )

  let resizing: NodeJS.Timeout | undefined
  page.on("Page.frameResized", () => {
    // Each event restarts the wait: resizes at 0, 100 and 200 ms lead to one correction, at 500
    // ms.
    clearTimeout(resizing)
    resizing = setTimeout(() => afterResize().catch(() => {}), RESIZE_PAUSE_MS)
  })
  // The new scale makes the port forget a zoom factor it was still waiting to see.
  async function afterResize(): Promise<void> {
    await correctWindowSize(connection, targetId, options)
    channel?.deliver({ kind: "screenScale", value: await measureScreenScale(page) })
  }
  return window
}
