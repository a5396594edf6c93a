import type { DeliveryRoot } from "#common/desktop/orvelDesktop.ts"

/** Where the writing of one produced document into the user's folder stands. */
export type DeliveryPhase =
  | { phase: "inactive" }
  | { phase: "en-cours" }
  | { phase: "choix-requis"; racines: DeliveryRoot[] }
  | { phase: "livre"; chemin: string; octets: number; sha256: string; collision?: boolean }
  /** The file is there, but the backend did not record it. */
  | { phase: "ecrit-non-annonce"; chemin: string; raison: string }
  | { phase: "echec"; raison: string }

export interface DeliveryState {
  projectId: string
  conversationId: string
  runId: string
  deliverableId: string
  /** A state rebuilt from the backend's records is a "restauration"; any other was made in this window. */
  origine?: "tentative" | "restauration"
  etat: DeliveryPhase
}

/** What the deliveries read of a produced document. */
export interface Deliverable {
  id: string
  contentHash?: string | null
  sizeBytes?: number | null
  metaJson?: { publishable?: boolean; run_id?: unknown; livraisonLocale?: unknown } | null
}

export function allDeliveriesSettled(states: readonly DeliveryState[]): boolean {
  return states.every(({ etat }) => etat.phase === "inactive" || etat.phase === "livre")
}

/** The path to offer: never one of an earlier session, whose file may be gone. */
export function deliveredPath({ etat, origine }: DeliveryState): string | undefined {
  return etat.phase === "livre" && origine !== "restauration" ? etat.chemin : undefined
}

export function deliveryNeedsAttention({ etat }: DeliveryState): boolean {
  return etat.phase === "ecrit-non-annonce" || etat.phase === "echec"
}

export function showDelivery(state: DeliveryState, hideDelivered: boolean): boolean {
  if (state.etat.phase === "livre") return state.origine !== "restauration" && !hideDelivered
  return state.etat.phase !== "inactive"
}

/** Changes when the same document is delivered again with another content. */
export function deliveryKey(deliverableId: string, etat: DeliveryPhase): string {
  return etat.phase === "livre" ? `${deliverableId}:${etat.sha256}` : deliverableId
}

export function splitPath(path: string): { nom: string; dossier: string } {
  const nom = path.split(/[/\\]/).at(-1)!
  return { nom, dossier: path.slice(0, path.length - nom.length).replace(/[/\\]+$/, "") }
}

/** The proof that a document lies in the user's folder, when it is about the document's present content. */
export function localDeliveryRecord(
  deliverable: Deliverable,
): { chemin: string; sha256: string; octets: number } | undefined {
  const record = deliverable.metaJson?.livraisonLocale
  if (typeof record !== "object" || record === null) return undefined
  const { chemin, sha256, octets } = record as Record<string, unknown>
  const proven =
    typeof chemin === "string" &&
    /^(\/|\\\\|[a-z]:[/\\])/i.test(chemin) &&
    typeof sha256 === "string" &&
    /^[0-9a-f]{64}$/.test(sha256) &&
    sha256 === deliverable.contentHash &&
    Number.isInteger(octets) &&
    (octets as number) >= 0 &&
    octets === deliverable.sizeBytes
  return proven ? { chemin, sha256, octets: octets as number } : undefined
}

export function isToDeliver(deliverable: Deliverable, runId: string): boolean {
  const { metaJson } = deliverable
  return (
    metaJson?.publishable === true && String(metaJson.run_id) === runId && !localDeliveryRecord(deliverable)
  )
}
