import { basename } from "node:path"
import type { DeliveryRequest, DeliveryResult } from "#common/desktop/orvelDesktop.ts"
import { errorMessage } from "#shell/errorMessage.ts"
import { failAs, failureText } from "../failureText.ts"
import { empreinte } from "../placement/fileContent.ts"
import { placerDocument } from "../placement/placerDocument.ts"
import { reel } from "../realPath.ts"
import { type CheckedManifest, checkManifest } from "./checkManifest.ts"
import { chooseRoot } from "./chooseRoot.ts"
import type { DeliveryCalls } from "./deliveryCalls.ts"
import type { SelectionTokens } from "./selectionTokens.ts"

export interface DeliverySurroundings {
  racinesEffectives(projectId: string): string[]
  jetons: SelectionTokens
  now(): number
}

type Demand = Omit<DeliveryRequest, "jetonAuth">

/** Puts a document of the backend into the user's folder and has it recorded. Every failure is an answer. */
export async function livrer(
  demande: Demand,
  calls: DeliveryCalls,
  surroundings: DeliverySurroundings,
): Promise<DeliveryResult> {
  try {
    return await deliver(demande, calls, surroundings)
  } catch (error) {
    return { etat: "echec", raison: errorMessage(error) }
  }
}

async function deliver(
  { projectId, deliverableId, jeton }: Demand,
  calls: DeliveryCalls,
  { racinesEffectives, jetons, now }: DeliverySurroundings,
): Promise<DeliveryResult> {
  if (!projectId) throw new Error("projet absent")
  if (!deliverableId) throw new Error("livrable absent")
  const racines = await findRealRoots(racinesEffectives(projectId))
  if (racines.length === 0) {
    const raison =
      "Aucun dossier de ce projet n’est autorisé sur ce poste. Autorisez un dossier pour que les documents produits y soient déposés."
    return { etat: "aucune-racine-approuvee", raison }
  }

  const description = await calls.decrire(deliverableId, projectId).catch(failAs("livrable non décrit"))
  if (!description || typeof description !== "object") throw new Error("livrable introuvable pour ce projet")
  const { destinationDemandee } = description as { destinationDemandee?: unknown }
  const dossierDemande = typeof destinationDemandee === "string" ? destinationDemandee : undefined
  const choice = await chooseRoot({ projectId, racines, demande: dossierDemande, jeton }, jetons)
  if ("etat" in choice) return choice
  const manifest = checkManifest(description as Record<string, unknown>)
  if ("etat" in manifest) return manifest

  const { nom, sha256 } = manifest
  const { racine } = choice
  const octets = await fetchBytes(deliverableId, manifest, calls)
  const { chemin, collision } = await placerDocument({ racine, dossierDemande, nom, octets, sha256 })

  const horodatage = new Date(now()).toISOString()
  const receipt = { deliverableId, sha256, octets: octets.length, racine, chemin, horodatage }
  // The file is right and stays: asked again, the delivery finds it and only sends the receipt.
  const notRecorded = (raison: string): DeliveryResult => ({ etat: "recu-refuse", raison, chemin, sha256 })
  try {
    const answer = await calls.accuser(receipt, projectId)
    if ((answer as { ok?: unknown } | null)?.ok !== true) {
      return notRecorded("livraison écrite mais le serveur n’a pas confirmé le reçu")
    }
  } catch (error) {
    return notRecorded(`livraison écrite mais non enregistrée : ${failureText(error)}`)
  }
  return { etat: "livre", ...receipt, nom: basename(chemin), ...(collision && { collision }) }
}

/** Several may lead to one folder; a folder that is gone receives nothing. */
async function findRealRoots(racines: string[]): Promise<string[]> {
  const found = await Promise.all(racines.map((racine) => reel(racine).catch(() => null)))
  return [...new Set(found.filter((racine) => racine !== null))]
}

async function fetchBytes(
  deliverableId: string,
  { octets, sha256 }: CheckedManifest,
  calls: DeliveryCalls,
): Promise<Uint8Array> {
  const bytes = await calls.recuperer(deliverableId).catch(failAs("livrable non récupérable"))
  if (bytes.length !== octets) {
    throw new Error(`transfert incomplet : ${bytes.length} octets pour ${octets} annoncés`)
  }
  const found = await empreinte(bytes)
  if (found !== sha256) throw new Error(`octets corrompus : empreinte ${found}, attendue ${sha256}`)
  return bytes
}
