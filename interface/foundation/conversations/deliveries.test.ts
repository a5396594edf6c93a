/*
 * Follows deliveries from the bridge's answer to what the store keeps and the screen may show. The
 * store lives at module level and is not reset between tests, so the first two use separate
 * conversation ids, "c" and "s". The other tests exercise functions that depend on their arguments
 * alone.
 */
import { expect, test } from "vitest"
import type { DeliveryResult } from "#common/desktop/orvelDesktop.ts"
import { deliverOnce } from "./deliverOnce.ts"
import { deliveredPath, isToDeliver, localDeliveryRecord, showDelivery, splitPath } from "./deliveries.ts"
import {
  deliveriesOf,
  deliveryRunOf,
  deliverySyncStatus,
  getDelivery,
  setDelivery,
  setDeliveryRun,
  setRestoreStatus,
  setRunSyncStatus,
} from "./deliveryStore.ts"

const sha256 = "a".repeat(64)
/**
 * It has no `origine`, which the store and the helpers treat as made in this window.
 */
const delivered = { phase: "livre", chemin: "/chantier/lot 4.docx", octets: 12, sha256 } as const
const ids = { projectId: "p", conversationId: "c", runId: "r", deliverableId: "d" }

test("what this window delivered outlives what is read back later", () => {
  // A restored state is accepted while nothing is known of the document. The window's own state
  // then replaces it, and the second restoration is dropped.
  setDelivery({ ...ids, origine: "restauration", etat: { phase: "echec", raison: "jamais" } })
  setDelivery({ ...ids, etat: delivered })
  setDelivery({ ...ids, origine: "restauration", etat: { phase: "echec", raison: "jamais" } })
  expect(getDelivery("p", "d")!.etat).toEqual(delivered)
  // The document belongs to run "r", so asking for another run finds nothing.
  expect(deliveriesOf({ projectId: "p", conversationId: "c", runId: "autre" })).toEqual([])

  setDeliveryRun("c", "r")
  setDeliveryRun("c", "ancien", "restauration")
  expect(deliveryRunOf("c")).toBe("r")
})

test("a conversation tells the trouble of its restoration until it runs again", () => {
  const lost = { phase: "echec", raison: "état de livraison non rechargé" } as const
  // No run is known for "s" yet, so the restoration's trouble is what the conversation tells.
  setRestoreStatus("s", lost)
  expect(deliverySyncStatus("s")).toEqual(lost)
  // Recording a status for run "1" also makes it the conversation's run, of this window's origin,
  // which puts the restoration's failure aside. Once that run is "ok" there is nothing left to
  // tell.
  setRunSyncStatus({ conversationId: "s", runId: "1" }, { phase: "en-cours" })
  expect(deliverySyncStatus("s")).toEqual({ phase: "en-cours" })
  setRunSyncStatus({ conversationId: "s", runId: "1" }, { phase: "ok" })
  expect(deliverySyncStatus("s")).toBeUndefined()
})

test("a document counts as delivered only with the proof of its present content", () => {
  const livraisonLocale = { chemin: "C:\\Chantier\\cr.pdf", sha256, octets: 12 }
  const document = {
    id: "d",
    contentHash: sha256,
    sizeBytes: 12,
    metaJson: { publishable: true, run_id: 7, livraisonLocale },
  }
  expect(localDeliveryRecord(document)).toEqual(livraisonLocale)
  expect(isToDeliver(document, "7")).toBe(false)
  // The record still says 12 bytes and the old hash, so changing either side of the document
  // breaks the proof and the document is to be delivered again.
  for (const change of [{ contentHash: "b".repeat(64) }, { sizeBytes: 13 }]) {
    expect(isToDeliver({ ...document, ...change }, "7")).toBe(true)
  }
  // A bare file name does not say where the file lies, so the record is refused though its hash
  // and size match.
  const relative = { ...document.metaJson, livraisonLocale: { ...livraisonLocale, chemin: "cr.pdf" } }
  expect(localDeliveryRecord({ ...document, metaJson: relative })).toBeUndefined()
  expect(splitPath(livraisonLocale.chemin)).toEqual({ nom: "cr.pdf", dossier: "C:\\Chantier" })
})

test("the path of an earlier session is not offered", () => {
  const restored = { ...ids, origine: "restauration", etat: delivered } as const
  // The restored state is hidden even with `hideDelivered` false, because its origin alone
  // decides.
  expect([deliveredPath(restored), showDelivery(restored, false)]).toEqual([undefined, false])
  expect(deliveredPath({ ...ids, etat: delivered })).toBe(delivered.chemin)
})

// Each row pairs what the bridge gives with the phase expected. An `Error` is thrown by the bridge
// rather than returned, which exercises the `catch` of `deliverOnce`.
test.each<[DeliveryResult | Error, object]>([
  [
    { etat: "selection-perimee", raison: "x", racines: [] },
    { phase: "choix-requis", racines: [] },
  ],
  [
    { etat: "recu-refuse", raison: "", chemin: "/a", sha256 },
    { phase: "ecrit-non-annonce", chemin: "/a", raison: "le serveur n’a pas enregistré la livraison" },
  ],
  [
    { etat: "trop-volumineux", raison: "" },
    { phase: "echec", raison: "livraison refusée (trop-volumineux)" },
  ],
  [new Error("disque plein"), { phase: "echec", raison: "disque plein" }],
])("a delivery that does not end well is an answer: %j", async (result, phase) => {
  const bridge = async () => {
    if (result instanceof Error) throw result
    return result
  }
  expect(await deliverOnce(bridge, { projectId: "p", deliverableId: "d" })).toEqual(phase)
})
