/*
 * Runs one delivery through the bridge it is given and turns the outcome into a phase to store or
 * show. Missing ids, a refusing result and a thrown error all come out as phases, so callers read
 * the answer instead of catching.
 */
import type { DeliveryRequest, DeliveryResult } from "#common/desktop/orvelDesktop.ts"
import type { DeliveryPhase } from "./deliveries.ts"

/** The desktop process's delivery, to which the caller adds the user's access token. */
export type DeliveryBridge = (request: Omit<DeliveryRequest, "jetonAuth">) => Promise<DeliveryResult>

export function deliveryResultToState(result: DeliveryResult): DeliveryPhase {
  switch (result.etat) {
    case "livre":
      // `collision` is left out unless it is true, so a plain delivery has no such key.
      return {
        phase: "livre",
        chemin: result.chemin ?? "",
        octets: result.octets ?? 0,
        sha256: result.sha256,
        ...(result.collision && { collision: true }),
      }
    case "selection-required":
    case "selection-perimee":
      return { phase: "choix-requis", racines: result.racines ?? [] }
    case "recu-refuse":
      // `||` also replaces an empty reason, which `??` would let through.
      return {
        phase: "ecrit-non-annonce",
        chemin: result.chemin,
        raison: result.raison || "le serveur n’a pas enregistré la livraison",
      }
    // Any other state becomes a failure that names it, as in "livraison refusée
    // (trop-volumineux)".
    default:
      return { phase: "echec", raison: result.raison || `livraison refusée (${result.etat})` }
  }
}

/** One delivery, whose every failure is an answer. */
export async function deliverOnce(
  deliver: DeliveryBridge,
  request: Omit<DeliveryRequest, "jetonAuth">,
): Promise<DeliveryPhase> {
  if (!request.projectId || !request.deliverableId) {
    return { phase: "echec", raison: "projet ou livrable absent" }
  }
  try {
    // The `await` must stay inside the `try`: returning the bare promise would let a rejection
    // slip past the `catch`.
    return deliveryResultToState(await deliver(request))
  } catch (error) {
    return { phase: "echec", raison: error instanceof Error ? error.message : String(error) }
  }
}
