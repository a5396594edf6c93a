import type { DeliveryBridge } from "#interface/foundation/conversations/deliverOnce.ts"
import {
  isToDeliver,
  type Deliverable,
  type DeliveryPhase,
} from "#interface/foundation/conversations/deliveries.ts"
import {
  getDelivery,
  setDeliveryRun,
  setRunSyncStatus,
} from "#interface/foundation/conversations/deliveryStore.ts"
import { deliverDocument } from "./deliverDocument.ts"
import { restoreDeliveryMarks } from "./restoreDeliveryState.ts"

interface Run {
  projectId: string
  conversationId: string
  runId: string
}

export interface RunToSync extends Run {
  /** Absent in a browser, which reaches no folder. */
  pont: DeliveryBridge | undefined
  chargerLivrables: (projectId: string, conversationId: string) => Promise<Deliverable[]>
  /** Whether the run said that it produced something: without it, nothing is missed. */
  aPublie: () => boolean
}

/**
 * Writes the documents of a finished run into the user's folder. It fails as a whole only when there is something to
 * deliver; each document then has its own state.
 */
export async function syncRunDeliveries(run: RunToSync): Promise<DeliveryPhase[]> {
  const { pont, projectId, conversationId, runId, chargerLivrables, aPublie } = run
  const ids = { conversationId, runId }
  const fail = (raison: string) => {
    setRunSyncStatus(ids, { phase: "echec", raison })
    return []
  }

  setRunSyncStatus(ids, { phase: "en-cours" })
  let livrables: Deliverable[]
  try {
    livrables = await chargerLivrables(projectId, conversationId)
  } catch (error) {
    if (aPublie()) return fail((error instanceof Error && error.message) || "synchronisation impossible")
    livrables = []
  }
  restoreDeliveryMarks(projectId, conversationId, livrables, runId)
  if (!pont && livrables.some((livrable) => isToDeliver(livrable, runId)))
    return fail("le pont de livraison est indisponible")
  const results = pont ? await deliverRunOutputs({ ...run, pont, livrables }) : []
  setRunSyncStatus(ids, { phase: "ok" })
  return results
}

/** One after the other. What failed in an earlier run is tried again; what this run did is left as it is. */
async function deliverRunOutputs({
  pont,
  livrables,
  projectId,
  conversationId,
  runId,
}: Run & { pont: DeliveryBridge; livrables: readonly Deliverable[] }): Promise<DeliveryPhase[]> {
  setDeliveryRun(conversationId, runId)
  const results: DeliveryPhase[] = []
  for (const livrable of livrables) {
    const before = getDelivery(projectId, livrable.id)
    const isRestored = before?.origine === "restauration"
    const failedEarlier = before?.etat.phase === "echec" && before.runId !== runId
    if (!isToDeliver(livrable, runId) || (before && !isRestored && !failedEarlier)) continue
    results.push(
      await deliverDocument(pont, { projectId, conversationId, runId, deliverableId: livrable.id }),
    )
  }
  return results
}
