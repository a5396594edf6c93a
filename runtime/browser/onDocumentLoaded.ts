import type { ProtocolSession } from "./protocolConnection.ts"

/**
 * Tells when the document that a page is sent to has loaded with its parts. What the page held before may still be
 * loading: every new page begins with an empty document.
 */
export function onDocumentLoaded(page: ProtocolSession, listener: () => void): void {
  let hasArrived = false
  page.on("Page.frameNavigated", ({ frame }) => {
    hasArrived ||= !frame.parentId && frame.url !== "about:blank"
  })
  page.on("Page.loadEventFired", () => hasArrived && listener())
}
