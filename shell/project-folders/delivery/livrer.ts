/*
 * Delivers one document in a fixed order: find the approved roots still on disk, ask the backend
 * for the description, choose a root, check the manifest, place the bytes, send the receipt. An
 * answer with etat from chooseRoot or checkManifest ends the delivery before a byte is asked for.
 * receive feeds the bytes to placerDocument and fails if their count is not the announced one.
 * Once the file is placed, a failed receipt gives recu-refuse with the path, no longer echec.
 */
import { basename } from "node:path"
import type { DeliveryRequest, DeliveryResult } from "#common/desktop/orvelDesktop.ts"
import { errorMessage } from "#shell/errorMessage.ts"
import { failAs, failureText, ToldFailure } from "../failureText.ts"
import { placerDocument } from "../placement/placerDocument.ts"
import { reel } from "../realPath.ts"
import { checkManifest } from "./checkManifest.ts"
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
    // Without the await, a rejected deliver would pass by the catch.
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
  // The choice comes before the manifest check: with several roots, no folder asked for and no
  // token, the page gets an offer even for a document that checkManifest would refuse.
  const choice = await chooseRoot({ projectId, racines, demande: dossierDemande, jeton }, jetons)
  if ("etat" in choice) return choice
  const manifest = checkManifest(description as Record<string, unknown>)
  if ("etat" in manifest) return manifest

  const { racine } = choice
  const { octets, sha256 } = manifest
  const { chemin, collision } = await placerDocument({
    ...manifest,
    racine,
    dossierDemande,
    contenu: receive(deliverableId, octets, calls),
  })

  const horodatage = new Date(now()).toISOString()
  const receipt = { deliverableId, sha256, octets, racine, chemin, horodatage }
  // The file is right and stays: asked again, the delivery finds it and only sends the receipt.
  const notRecorded = (raison: string): DeliveryResult => ({ etat: "recu-refuse", raison, chemin, sha256 })
  try {
    const answer = await calls.accuser(receipt, projectId)
    // An answer without ok, or with another value than true, leaves the delivery unconfirmed; null
    // is allowed for.
    if ((answer as { ok?: unknown } | null)?.ok !== true) {
      return notRecorded("livraison écrite mais le serveur n’a pas confirmé le reçu")
    }
  } catch (error) {
    return notRecorded(`livraison écrite mais non enregistrée : ${failureText(error)}`)
  }
  return { etat: "livre", ...receipt, nom: basename(chemin), ...(collision && { collision }) }
}

/** Without the folders that are gone, or that a link to another place has replaced since their approval. */
async function findRealRoots(racines: string[]): Promise<string[]> {
  // A missing root gives null and a replaced one another path, so neither finds itself among the
  // resolved forms. If /a has become a link to /b, the two give [/b, /b] and only /b stays.
  const found = await Promise.all(racines.map((racine) => reel(racine).catch(() => null)))
  return racines.filter((racine) => found.includes(racine))
}

/** The document as it comes. Its last bytes make it whole, or it is refused. */
async function* receive(
  deliverableId: string,
  octets: number,
  calls: DeliveryCalls,
): AsyncGenerator<Uint8Array> {
  let received = 0
  try {
    for await (const chunk of await calls.recuperer(deliverableId)) {
      received += chunk.length
      // More than was announced is another document, however long.
      if (received > octets) break
      yield chunk
    }
  } catch (error) {
    failAs("livrable non récupérable")(error)
  }
  // Thrown after the last chunk went out, so whoever reads the stream gets an error in place of
  // its end. With 25 announced, 20 received fails here, and so does 30, where the loop stopped
  // before yielding the chunk that went over.
  if (received !== octets) {
    throw new ToldFailure(`transfert incomplet : ${received} octets pour ${octets} annoncés`)
  }
}
