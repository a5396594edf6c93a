import { json } from "node:stream/consumers"
import { callBackend, type LocalBackend } from "../backendCalls.ts"

const DELAI_API_MS = 15_000

export interface DeliveryReceipt {
  deliverableId: string
  sha256: string
  octets: number
  /** The approved folder, even when the document lies deeper. */
  racine: string
  chemin: string
  horodatage: string
}

/** What a delivery asks of the backend, in the name of one user. */
export interface DeliveryCalls {
  decrire(deliverableId: string, projectId: string): Promise<unknown>
  recuperer(deliverableId: string): Promise<AsyncIterable<Uint8Array>>
  accuser(receipt: DeliveryReceipt, projectId: string): Promise<unknown>
}

export function createDeliveryCalls(backend: LocalBackend, jeton: string): DeliveryCalls {
  async function appelerApi(
    deliverableId: string,
    route: string,
    body?: object,
  ): Promise<AsyncIterable<Uint8Array>> {
    const path = `/api/moex/deliverables/${encodeURIComponent(deliverableId)}/${route}`
    const answer = await callBackend(backend, { path, jeton, patience: DELAI_API_MS, body })
    if (!answer.isSuccess) throw new Error(`API locale : ${answer.status}`)
    return answer.body
  }

  return {
    async decrire(deliverableId, projectId) {
      const answer = await appelerApi(deliverableId, `livraison?projectId=${encodeURIComponent(projectId)}`)
      return json(answer)
    },
    recuperer: (deliverableId) => appelerApi(deliverableId, "download"),
    // The backend dates the receipt itself: a date given by its caller would prove nothing.
    async accuser({ deliverableId, sha256, octets, racine, chemin }, projectId) {
      const answer = await appelerApi(deliverableId, "livraison", {
        projectId,
        sha256,
        octets,
        racine,
        chemin,
      })
      return json(answer)
    },
  }
}
