import type { Protocol } from "devtools-protocol"
import { closeTarget } from "../browser/closeTarget.ts"
import type { ProtocolConnection } from "../browser/protocolConnection.ts"

interface UnwantedWindow {
  connection: ProtocolConnection
  /** The page that tried to open it, when the browser knows. */
  openerId: string | undefined
}

export interface UnwantedWindows {
  /** Takes a window that a page or the browser opened by itself. */
  take(connection: ProtocolConnection, target: Protocol.Target.TargetInfo): void
  /** Answers whether the frame belongs to such a window, which it then closes. */
  refuse(frameId: string, address: string): boolean
}

/** Left open that long when it asks for no page at all. */
const EMPTY_WINDOW_PATIENCE_MS = 1000

/**
 * Most new windows are refused inside the page, before they exist. The others are let live until they ask for their
 * page: only then is the address known, which the application wants to be told.
 */
export function createUnwantedWindows(
  onRefused: (address: string, openerId: string | undefined) => void,
): UnwantedWindows {
  const unwanted = new Map<string, UnwantedWindow>()

  function close(targetId: string): UnwantedWindow | undefined {
    const window = unwanted.get(targetId)
    unwanted.delete(targetId)
    if (window) void closeTarget(window.connection, targetId)
    return window
  }

  return {
    take(connection, { targetId, url, openerId }) {
      unwanted.set(targetId, { connection, openerId })
      const mayAskForPage = url === "" || /^(https?|file):/.test(url)
      setTimeout(close, mayAskForPage ? EMPTY_WINDOW_PATIENCE_MS : 0, targetId)
    },
    refuse(frameId, address) {
      const window = close(frameId)
      if (window) onRefused(address, window.openerId)
      return window !== undefined
    },
  }
}
