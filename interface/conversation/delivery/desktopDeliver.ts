import { authHeaders } from "#interface/foundation/access/authFetch.ts"
import { desktopApi } from "#interface/foundation/bridge/desktopApi.ts"
import type { DeliveryBridge } from "#interface/foundation/conversations/deliverOnce.ts"

/** Writes a document into the user's folder, in the user's name; nothing in a browser. */
export function desktopDeliver(): DeliveryBridge | undefined {
  const delivery = desktopApi()?.livraison
  if (!delivery) return undefined
  return async (request) => {
    const { Authorization = "" } = await authHeaders()
    return delivery.livrer({ ...request, jetonAuth: Authorization.replace(/^Bearer /, "") })
  }
}
