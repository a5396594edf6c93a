/*
 * Puts each delivery phase into a French sentence for the user, with the path or the reason that
 * the phase carries.
 */
import { splitPath, type DeliveryPhase } from "#interface/foundation/conversations/deliveries.ts"

export function deliveryStatusText(state: DeliveryPhase): string {
  // There is no default case: under strict checks, a phase added to the type fails to compile
  // until it has its sentence.
  switch (state.phase) {
    case "inactive":
      return ""
    case "en-cours":
      return "Enregistrement dans votre dossier…"
    case "choix-requis":
      return "Dans quel dossier enregistrer ce document ?"
    case "livre":
      return state.collision
        ? `Enregistré sous ${state.chemin} — un fichier portait déjà ce nom et n’a pas été touché.`
        : `Enregistré dans votre dossier : ${state.chemin}`
    // The file exists although its delivery was not recorded; retryDelivery lets this phase
    // through.
    case "ecrit-non-annonce":
      return `Le document a été écrit dans votre dossier (${splitPath(state.chemin).nom}), mais l’enregistrement de la livraison a échoué : ${state.raison}. Vous pouvez relancer sans risque : le fichier existant sera reconnu, pas dupliqué.`
    case "echec":
      return `Le document n’a pas été enregistré : ${state.raison}`
  }
}
