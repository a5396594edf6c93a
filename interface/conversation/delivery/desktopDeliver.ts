import { authHeaders } from "#interface/foundation/access/authFetch.ts"
import { desktopApi } from "#interface/foundation/bridge/desktopApi.ts"
import type { DeliveryBridge } from "#interface/foundation/conversations/deliverOnce.ts"
import { syncProjectRoots } from "#interface/foundation/files/projectFolders.ts"

/** Writes a document into the user's folder, in the user's name; nothing in a browser. */
export function desktopDeliver(): DeliveryBridge | undefined {
  const delivery = desktopApi()?.livraison
  if (!delivery) return undefined
  return async (request) => {
    // No folder is open before the project's are read in this run. When they can't be, the delivery says what it lacks.
    await syncProjectRoots(request.projectId).catch(() => undefined)
    const { Authorization = "" } = await authHeaders()
    return delivery.livrer({ ...request, jetonAuth: Authorization.replace(/^Bearer /, "") })
  }
}
