/*
 * Checks delivery from the end of a run to the state that screens read, with a fake desktop bridge
 * and fake lists in place of the backend. The functions under test write to one shared delivery
 * store, so each test works under project and conversation ids of its own. Most steps call a sync,
 * a retry or a folder choice, then read the outcome back through the store or count the calls to
 * the bridge.
 */
import { expect, test, vi } from "vitest"
import type { DeliveryResult } from "#common/desktop/orvelDesktop.ts"
import type { DeliveryBridge } from "#interface/foundation/conversations/deliverOnce.ts"
import { deliverySyncStatus, getDelivery } from "#interface/foundation/conversations/deliveryStore.ts"
import { deliverToChosenFolder, retryDelivery } from "./deliverDocument.ts"
import { restoreDeliveryState } from "./restoreDeliveryState.ts"
import { syncRunDeliveries, type RunToSync } from "./syncRunDeliveries.ts"
import { runDeliveryOf } from "./useRunDelivery.ts"

const sha256 = "a".repeat(64)
const written: DeliveryResult = { etat: "livre", chemin: "/chantier/note.docx", octets: 1, sha256, nom: "" }
const choice = (...labels: string[]): DeliveryResult => ({
  etat: "selection-required",
  racines: labels.map((libelle) => ({ libelle, jeton: `jeton ${libelle}` })),
})
/**
 * The default run is the one that run() synchronises; another run_id makes a document that this
 * run does not have to deliver.
 */
const livrable = (id: string, run_id = "r") => ({ id, metaJson: { publishable: true, run_id } })

/**
 * The defaults describe a run that says it published, on a desktop that writes, with an empty
 * list. Each test changes just what it is about.
 */
function run(projectId: string, changes: Partial<RunToSync>): RunToSync {
  return {
    projectId,
    conversationId: `c-${projectId}`,
    runId: "r",
    pont: async () => written,
    chargerLivrables: async () => [],
    aPublie: () => true,
    ...changes,
  }
}

/**
 * A function, so that the rejected promise is made when the list is asked for and is caught there.
 */
const unreadable = () => Promise.reject(new Error("chargement des livrables : HTTP 500"))

// Two pairs matter: an unreadable list is a failure if the run says it published, and a missing
// bridge is one if a document waits for it.
test.each<[string, Partial<RunToSync>, ReturnType<typeof runDeliveryOf>]>([
  ["nothing produced", {}, "fini"],
  ["nothing produced, in a browser", { pont: undefined }, "fini"],
  ["nothing produced, the list unreadable", { chargerLivrables: unreadable, aPublie: () => false }, "fini"],
  ["something produced, the list unreadable", { chargerLivrables: unreadable }, "echec"],
  ["a document in a browser", { pont: undefined, chargerLivrables: async () => [livrable("d")] }, "echec"],
  ["a document written", { chargerLivrables: async () => [livrable("d")] }, "fini"],
])("after a run, nobody waits for what will not come: %s", async (name, changes, expected) => {
  // The name of the case is also its project id, which keeps the rows apart in the store.
  await syncRunDeliveries(run(name, changes))
  expect(runDeliveryOf(name, `c-${name}`)).toBe(expected)
})

test("a failed synchronisation is taken up again", async () => {
  await syncRunDeliveries(run("p1", { chargerLivrables: unreadable }))
  expect(deliverySyncStatus("c-p1")).toEqual({
    phase: "echec",
    raison: "chargement des livrables : HTTP 500",
  })
  // The first attempt failed before any state was kept for "d", so the second finds it new and
  // delivers it.
  await syncRunDeliveries(run("p1", { chargerLivrables: async () => [livrable("d")] }))
  expect([runDeliveryOf("p1", "c-p1"), getDelivery("p1", "d")!.etat.phase]).toEqual(["fini", "livre"])
})

test("documents leave one after the other, and one failure stops no other", async () => {
  let writing = 0
  const pont = vi.fn<DeliveryBridge>(async ({ deliverableId }) => {
    // The counter is back at 0 if the previous write has ended. The await below gives an
    // overlapping call the time to come in and find 2.
    expect(++writing).toBe(1)
    await Promise.resolve()
    writing--
    if (deliverableId === "2") throw new Error("disque plein")
    return written
  })
  // The fourth document belongs to the run "avant", hence three results for four documents.
  const chargerLivrables = async () => [livrable("1"), livrable("2"), livrable("3"), livrable("4", "avant")]
  expect(await syncRunDeliveries(run("p2", { pont, chargerLivrables }))).toMatchObject([
    { phase: "livre" },
    { phase: "echec", raison: "disque plein" },
    { phase: "livre" },
  ])
  pont.mockResolvedValue(written)
  await retryDelivery({ pont, projectId: "p2", deliverableId: "2" })
  // The first retry has made it "livre", so this one answers from the store: three calls in the
  // sync and one retry make 4.
  await retryDelivery({ pont, projectId: "p2", deliverableId: "2" })
  expect(pont).toHaveBeenCalledTimes(4)
  expect(runDeliveryOf("p2", "c-p2")).toBe("fini")
})

test("the folder is asked once for a project", async () => {
  const pont = vi.fn<DeliveryBridge>(async ({ jeton }) => (jeton ? written : choice("Plans", "CR")))
  await syncRunDeliveries(run("p3", { pont, chargerLivrables: async () => [livrable("1")] }))
  const wanted = { pont, projectId: "p3", deliverableId: "1", jeton: "jeton CR" }
  // A document waiting for a folder counts as still under way, not as failed.
  expect(runDeliveryOf("p3", "c-p3")).toBe("en-cours")
  expect((await deliverToChosenFolder(wanted)).phase).toBe("livre")
  expect((await deliverToChosenFolder(wanted)).phase).toBe("livre")
  // One call brought the offer and one wrote the file; the second choice found the document
  // delivered and made none.
  expect(pont).toHaveBeenCalledTimes(2)

  const next = { pont, runId: "r2", chargerLivrables: async () => [livrable("2", "r2")] }
  expect(await syncRunDeliveries(run("p3", next))).toMatchObject([{ phase: "livre" }])
  // The second run is offered the folders again, and the remembered label "CR" picks the token
  // without asking the user.
  expect(pont).toHaveBeenLastCalledWith({ projectId: "p3", deliverableId: "2", jeton: "jeton CR" })
})

test("a folder chosen once its offer has ended receives the document all the same", async () => {
  const renewed: DeliveryResult = {
    etat: "selection-perimee",
    raison: "",
    racines: ["Plans", "CR"].map((libelle) => ({ libelle, jeton: `${libelle} encore` })),
  }
  // The calls go in three steps: no token brings the offer, "jeton CR" brings a renewed one, and
  // the label "CR" found in it gives "CR encore", which writes.
  const pont = vi.fn<DeliveryBridge>(async ({ jeton }) => {
    if (jeton === undefined) return choice("Plans", "CR")
    return jeton === "CR encore" ? written : renewed
  })
  await syncRunDeliveries(run("p5", { pont, chargerLivrables: async () => [livrable("1")] }))
  const wanted = { pont, projectId: "p5", deliverableId: "1", jeton: "jeton CR" }
  expect((await deliverToChosenFolder(wanted)).phase).toBe("livre")
})

test("an opened conversation finds again what was never written", async () => {
  await restoreDeliveryState({
    projectId: "p4",
    conversationId: "c-p4",
    chargerLivrables: async () => [livrable("1")],
    chargerLaPortee: async () => "r",
  })
  expect(getDelivery("p4", "1")).toMatchObject({ origine: "restauration", etat: { phase: "echec" } })
  expect(runDeliveryOf("p4", "c-p4")).toBe("echec")
})
