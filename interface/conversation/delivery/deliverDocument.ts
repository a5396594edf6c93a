import type { DeliveryRoot } from "#common/desktop/orvelDesktop.ts"
import { deliverOnce, type DeliveryBridge } from "#interface/foundation/conversations/deliverOnce.ts"
import type { DeliveryPhase, DeliveryState } from "#interface/foundation/conversations/deliveries.ts"
import {
  getDelivery,
  rememberedRootToken,
  rememberRoot,
  setDelivery,
} from "#interface/foundation/conversations/deliveryStore.ts"

export type DeliveryTarget = Omit<DeliveryState, "etat" | "origine">

interface Wanted {
  pont: DeliveryBridge
  projectId: string
  deliverableId: string
}

/** Writes one document into the folder the user chose last for the project, or asks for one. */
export async function deliverDocument(pont: DeliveryBridge, target: DeliveryTarget): Promise<DeliveryPhase> {
  const { projectId, deliverableId } = target
  return follow(target, () =>
    deliverInto(pont, { projectId, deliverableId }, (offer) => rememberedRootToken(projectId, offer)),
  )
}

/** The user chose the folder, among those offered. */
export async function deliverToChosenFolder({
  pont,
  projectId,
  deliverableId,
  jeton,
}: Wanted & { jeton: string }): Promise<DeliveryPhase> {
  const state = getDelivery(projectId, deliverableId)
  if (state?.etat.phase !== "choix-requis")
    return state?.etat ?? { phase: "echec", raison: "aucune livraison en attente de choix" }
  const chosen = state.etat.racines.find((root) => root.jeton === jeton)?.libelle
  // An offer lasts minutes, and the user may have been away longer: the same folder is in the next one.
  const findAgain = (offer: DeliveryRoot[]) => offer.find(({ libelle }) => libelle === chosen)?.jeton
  const answer = await follow(state, () => deliverInto(pont, { projectId, deliverableId, jeton }, findAgain))
  if (answer.phase === "livre" && chosen) rememberRoot(projectId, chosen)
  return answer
}

/** Safe after a file was written without being recorded: the desktop process knows it again. */
export async function retryDelivery({ pont, projectId, deliverableId }: Wanted): Promise<DeliveryPhase> {
  const state = getDelivery(projectId, deliverableId)
  if (!state) return { phase: "echec", raison: "projet ou livrable absent" }
  if (state.etat.phase === "en-cours" || state.etat.phase === "livre") return state.etat
  return deliverDocument(pont, state)
}

/** When folders are offered, takes the one that `choose` knows. */
async function deliverInto(
  pont: DeliveryBridge,
  request: Parameters<DeliveryBridge>[0],
  choose: (offer: DeliveryRoot[]) => string | undefined,
): Promise<DeliveryPhase> {
  const answer = await deliverOnce(pont, request)
  const jeton = answer.phase === "choix-requis" ? choose(answer.racines) : undefined
  return jeton ? deliverOnce(pont, { ...request, jeton }) : answer
}

/** Screens see the writing begin and end. */
async function follow(
  { projectId, conversationId, runId, deliverableId }: DeliveryTarget,
  write: () => Promise<DeliveryPhase>,
): Promise<DeliveryPhase> {
  const target = { projectId, conversationId, runId, deliverableId }
  setDelivery({ ...target, etat: { phase: "en-cours" } })
  const etat = await write()
  setDelivery({ ...target, etat })
  return etat
}
