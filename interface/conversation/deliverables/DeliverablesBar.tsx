import { useEffect, useMemo, useSyncExternalStore } from "react"
import {
  deliveredPath,
  deliveryKey,
  showDelivery,
  type DeliveryState,
} from "#interface/foundation/conversations/deliveries.ts"
import {
  deliveriesOf,
  deliveryRunOf,
  subscribeDeliveries,
} from "#interface/foundation/conversations/deliveryStore.ts"
import { projectOfConversation } from "#interface/foundation/conversations/localConversations.ts"
import { createPageStore } from "#interface/foundation/state/pageStore.ts"
import { restoreDeliveries } from "../delivery/conversationDeliveries.ts"
import { DeliveryCard } from "./DeliveryCard.tsx"
import { useOpenProducedFile } from "./useOpenProducedFile.ts"
import "./deliverables.css"

/** Deliveries whose card was closed, and those that opened by themselves: once each, as long as the page lives. */
const dismissedDeliveries = createPageStore<ReadonlySet<string>>(new Set())
const openedDeliveries = new Set<string>()

/** Where the documents that the last run produced were saved; nothing when there are none. Stands above the send box. */
export function DeliverablesBar({ conversationId }: { conversationId: string }) {
  const projectId = projectOfConversation(conversationId)
  useEffect(() => void restoreDeliveries(conversationId), [conversationId, projectId])
  const deliveries = useRunDeliveries(conversationId)
  const dismissed = useSyncExternalStore(dismissedDeliveries.subscribe, dismissedDeliveries.get)

  const openProducedFile = useOpenProducedFile()
  useEffect(() => {
    for (const delivery of deliveries) {
      const filePath = deliveredPath(delivery)
      const key = deliveryKey(delivery.deliverableId, delivery.etat)
      if (!filePath || openedDeliveries.has(key)) continue
      openedDeliveries.add(key)
      openProducedFile({ filePath, projectId: delivery.projectId })
    }
  }, [deliveries, openProducedFile])

  const shown = deliveries
    .map((delivery) => ({ delivery, key: deliveryKey(delivery.deliverableId, delivery.etat) }))
    .filter(({ delivery, key }) => showDelivery(delivery, dismissed.has(key)))
  if (shown.length === 0) return null
  return (
    <div className="deliverables">
      {shown.map(({ delivery, key }) => (
        <DeliveryCard
          key={delivery.deliverableId}
          delivery={delivery}
          dismiss={() => dismissedDeliveries.update((before) => new Set(before).add(key))}
        />
      ))}
    </div>
  )
}

/** Those of the conversation's last run. */
function useRunDeliveries(conversationId: string): DeliveryState[] {
  // A text, since the store makes a new list at each reading.
  const deliveries = useSyncExternalStore(subscribeDeliveries, () => {
    const projectId = projectOfConversation(conversationId)
    const runId = deliveryRunOf(conversationId)
    return JSON.stringify(projectId && runId ? deliveriesOf({ projectId, conversationId, runId }) : [])
  })
  return useMemo(() => JSON.parse(deliveries) as DeliveryState[], [deliveries])
}
