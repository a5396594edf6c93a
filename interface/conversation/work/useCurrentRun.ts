import { useSyncExternalStore } from "react"
import {
  deliveriesOf,
  deliveryRunOf,
  deliverySyncStatus,
  subscribeDeliveries,
} from "#interface/foundation/conversations/deliveryStore.ts"
import { projectOfConversation } from "#interface/foundation/conversations/localConversations.ts"
import { useRunDelivery } from "../delivery/useRunDelivery.ts"
import { useRunState } from "../run/runStatus.ts"
import type { WorkCardFacts } from "./workCardState.ts"

interface RunFacts extends Omit<WorkCardFacts, "operations" | "plan" | "maintenant"> {
  /** What the run produced could not even be listed: no document has its own way to try again. */
  peutReessayer: boolean
}

const PAST: RunFacts = { vivant: false, livraison: "fini", depotManque: false, peutReessayer: false }

/** What is known of the run behind a card, beside its tools; a card of an earlier turn waits for nothing. */
export function useCurrentRun({
  conversationId,
  askedAt = Infinity,
  derniere,
  aPublie,
}: {
  conversationId: string
  askedAt: number | undefined
  derniere: boolean
  aPublie: boolean
}): RunFacts {
  const projectId = derniere ? projectOfConversation(conversationId) : undefined
  const livraison = useRunDelivery(projectId, conversationId)
  const isDelivered = useSyncExternalStore(subscribeDeliveries, () => hasDelivered(projectId, conversationId))
  const isLost = useSyncExternalStore(
    subscribeDeliveries,
    () => deliverySyncStatus(conversationId)?.phase === "echec",
  )
  const { enCours, debut = 0, ...run } = useRunState(conversationId)
  if (!derniere) return PAST
  const depotManque = aPublie && !isDelivered
  const delivery = { livraison, depotManque, peutReessayer: depotManque && isLost }
  // A message that the backend refused was a run too, but not this card's.
  if (askedAt < debut) return { ...PAST, ...delivery }
  return { ...run, debut: debut || undefined, vivant: enCours, ...delivery }
}

function hasDelivered(projectId: string | undefined, conversationId: string): boolean {
  const runId = deliveryRunOf(conversationId)
  if (!projectId || !runId) return false
  return deliveriesOf({ projectId, conversationId, runId }).some(({ etat }) => etat.phase === "livre")
}
