/*
 * Turns the backend's unchecked description into a CheckedManifest, or into the DeliveryResult
 * that tells why not. The checks run in order and the first to fail decides, so a draft is refused
 * as such whatever its name or size. A caller tells the two results apart by etat, which
 * CheckedManifest lacks.
 */
import type { DeliveryResult } from "#common/desktop/orvelDesktop.ts"
import { nomAcceptable } from "../placement/fileNames.ts"

import { OCTETS_MAX } from "../placement/temporaryFile.ts"

const MEBIOCTET = 1024 * 1024

export interface CheckedManifest {
  nom: string
  octets: number
  sha256: string
}

/** What the backend says of a document, or why the document is not delivered. */
export function checkManifest(manifest: Record<string, unknown>): CheckedManifest | DeliveryResult {
  const { etat, nom, octets, sha256 } = manifest
  if (etat !== "publishable") {
    const raison = `Ce document n’a pas franchi le contrôle qualité (${etat || "état inconnu"}) : il n’est pas déposé dans votre dossier.`
    return { etat: "non-publiable", raison }
  }
  const refusal = nomAcceptable(nom)
  if (refusal) return { etat: "echec", raison: `nom de livrable refusé (${refusal})` }
  if (!Number.isInteger(octets) || (octets as number) < 0) {
    return { etat: "echec", raison: "manifeste sans taille exploitable" }
  }
  // Lowercase only: a digest in capitals is refused, not converted.
  if (typeof sha256 !== "string" || !/^[0-9a-f]{64}$/.test(sha256)) {
    return { etat: "echec", raison: "manifeste sans empreinte SHA256 exploitable" }
  }
  const document = { nom: nom as string, octets: octets as number, sha256 }
  // A size of exactly OCTETS_MAX still passes.
  if (document.octets <= OCTETS_MAX) return document
  const size = Math.round(document.octets / MEBIOCTET)
  const raison = `Ce document fait ${size} Mo, au-delà de la limite de 96 Mo pour un dépôt automatique. Téléchargez-le depuis l’application.`
  return { etat: "trop-volumineux", raison }
}
