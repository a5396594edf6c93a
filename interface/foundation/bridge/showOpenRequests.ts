import { callbackName, onBridge, requestName, type BridgeRequest } from "./bridge.ts"
import type { ShowOpenRequest } from "./channelRecords.ts"
import { announceProvider } from "./channels.ts"

/**
 * The requests that the web mode's folder picker answers. While it listens, and only then, `show-open` has a provider.
 * The answer goes by `__emitBridgeCallback`, under the name that `showOpenCallback` gives.
 */
export const showOpenRequests = {
  on(open: (request: ShowOpenRequest & { id: string }) => void): () => void {
    const stops = [
      onBridge<BridgeRequest>(requestName("show-open"), ({ id, data }) =>
        open({ ...(data as ShowOpenRequest | undefined), id }),
      ),
      // The serving host may ask as well.
      onBridge("show-open-request", open),
      announceProvider("show-open"),
    ]
    return () => stops.forEach((stop) => stop())
  },
}

export function showOpenCallback(requestId: string): string {
  return callbackName("show-open", requestId)
}
