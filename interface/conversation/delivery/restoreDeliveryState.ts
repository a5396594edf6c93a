/*
 * Rebuilds delivery states from the backend's list, without writing any document. Opening a
 * conversation finds its last run, then marks the documents and records whether the restoring
 * worked; syncRunDeliveries uses the same marking before it delivers.
 */
import {
  isToDeliver,
  localDeliveryRecord,
  type Deliverable,
} from "#interface/foundation/conversations/deliveries.ts"
import {
  setDelivery,
  setDeliveryRun,
  setRestoreStatus,
} from "#interface/foundation/conversations/deliveryStore.ts"

/** Says again where each document of the conversation stands, save those that `skippedRun` is about to deliver. */
export function restoreDeliveryMarks(
  projectId: string,
  conversationId: string,
  livrables: readonly Deliverable[],
  skippedRun?: string,
): void {
  for (const livrable of livrables) {
    if (livrable.metaJson?.publishable !== true) continue
    // Marking these would replace a state this run has already reached with a restored one, and
    // deliverRunOutputs delivers restored documents again.
    if (skippedRun !== undefined && isToDeliver(livrable, skippedRun)) continue
    // A local record proves that the document was written; without one it is shown as a failure,
    // which the user can retry.
    const proof = localDeliveryRecord(livrable)
    setDelivery({
      projectId,
      conversationId,
      runId: String(livrable.metaJson.run_id ?? ""),
      deliverableId: livrable.id,
      origine: "restauration",
      etat: proof
        ? { phase: "livre", ...proof }
        : { phase: "echec", raison: "ce document n’a pas encore été enregistré dans votre dossier" },
    })
  }
}

/** Run when a conversation is opened. Never rejects. */
export async function restoreDeliveryState({
  projectId,
  conversationId,
  chargerLivrables,
  chargerLaPortee,
}: {
  projectId: string | undefined
  conversationId: string
  chargerLivrables: (projectId: string, conversationId: string) => Promise<Deliverable[]>
  /** The run that wrote the last answer. */
  chargerLaPortee: (conversationId: string) => Promise<string | undefined>
}): Promise<void> {
  if (!projectId || !conversationId) return
  const runId = await chargerLaPortee(conversationId).catch(() => undefined)
  // Recorded before the list is asked for, so the run is kept even when the list can't be read.
  if (runId) setDeliveryRun(conversationId, runId, "restauration")
  try {
    const livrables = await chargerLivrables(projectId, conversationId)
    restoreDeliveryMarks(projectId, conversationId, livrables)
    // An unknown run matters if there is something publishable to attach to it; a conversation
    // without such documents is "ok".
    const isLost = !runId && livrables.some(({ metaJson }) => metaJson?.publishable === true)
    setRestoreStatus(
      conversationId,
      isLost ? { phase: "echec", raison: "état de livraison non rattaché à un run" } : { phase: "ok" },
    )
  } catch (error) {
    // An error with an empty message also gets the general reason.
    const raison = (error instanceof Error && error.message) || "état de livraison non rechargé"
    setRestoreStatus(conversationId, { phase: "echec", raison })
  }
}
