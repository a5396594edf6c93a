import { useSyncExternalStore } from "react"
import {
  allDeliveriesSettled,
  deliveryNeedsAttention,
} from "#interface/foundation/conversations/deliveries.ts"
import {
  deliveriesOf,
  deliveryRunOf,
  deliverySyncStatus,
  subscribeDeliveries,
} from "#interface/foundation/conversations/deliveryStore.ts"

/** "echec" is for the user to take up again; neither it nor "fini" is waited for. */
export type RunDelivery = "en-cours" | "echec" | "fini"

/** Where the documents of the conversation's last run stand, as a whole. */
export function runDeliveryOf(projectId: string | undefined, conversationId: string): RunDelivery {
  const runId = deliveryRunOf(conversationId)
  if (!projectId || !runId) return "fini"
  const deliveries = deliveriesOf({ projectId, conversationId, runId })
  const status = deliverySyncStatus(conversationId)
  if (status?.phase === "en-cours") return "en-cours"
  if (status || deliveries.some(deliveryNeedsAttention)) return "echec"
  return allDeliveriesSettled(deliveries) ? "fini" : "en-cours"
}

export function useRunDelivery(projectId: string | undefined, conversationId: string): RunDelivery {
  return useSyncExternalStore(subscribeDeliveries, () => runDeliveryOf(projectId, conversationId))
}
