/*
 * Tests delivery from two sides: once through the whole service with a demo backend over HTTP,
 * then through livrer alone with faked calls. openDelivery builds the second setting: real folders
 * on disk, and a state object that the faked backend, the clock and the approved roots read at
 * each call, so a test can change it between two deliveries. Many tests also look into the
 * folders, since a refusal must leave no file there.
 */
import { createHash } from "node:crypto"
import { mkdirSync, readdirSync, readFileSync, realpathSync, rmSync } from "node:fs"
import { join } from "node:path"
import { expect, it, onTestFinished } from "vitest"
import type { Deliverable } from "#common/deliverables/deliverable.ts"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { startDemoBackend } from "#tests/harness/demoBackend.ts"
import { createProjectFolders } from "../index.ts"
import type { DeliveryCalls } from "./deliveryCalls.ts"
import { livrer } from "./livrer.ts"
import { rootLabels } from "./rootLabels.ts"
import { createSelectionTokens } from "./selectionTokens.ts"

/**
 * 19 characters but 25 bytes in UTF-8, as the accents and the apostrophe take more than one: hence
 * the 25 octets in the messages below.
 */
const TEXT = "Relevé d’étanchéité"
const MANIFEST = {
  etat: "publishable",
  nom: "Relevé.docx",
  octets: Buffer.byteLength(TEXT),
  sha256: createHash("sha256").update(TEXT).digest("hex"),
}

/** A project with these folders, and a backend that answers as told. */
function openDelivery(...names: string[]) {
  const folder = realpathSync(temporaryFolder())
  const roots = names.map((name) => join(folder, name))
  for (const root of roots) mkdirSync(root, { recursive: true })
  const state = {
    manifest: MANIFEST as unknown,
    cut: null as Error | null,
    receipt: { ok: true } as unknown,
    now: 0,
    roots,
  }
  const receipts: unknown[] = []
  const calls: DeliveryCalls = {
    decrire: async () => state.manifest,
    async recuperer() {
      return (async function* () {
        yield Buffer.from(TEXT)
        // The cut comes after the whole text, so the reader has all the bytes before the error.
        if (state.cut) throw state.cut
      })()
    },
    async accuser(receipt, projectId) {
      receipts.push({ ...receipt, projectId })
      if (state.receipt instanceof Error) throw state.receipt
      return state.receipt
    },
  }
  const jetons = createSelectionTokens(() => state.now)
  const deliver = (jeton?: string, projectId = "p") =>
    livrer({ projectId, deliverableId: "d", jeton }, calls, {
      racinesEffectives: () => state.roots,
      jetons,
      now: () => state.now,
    })
  /** The tokens of a fresh offer, by label. */
  const offer = async () => {
    // With two roots or more and no token, livrer answers with an offer. Any other result means
    // that the test is set up wrongly, and its JSON tells how.
    const result = await deliver()
    if (!("racines" in result)) throw new Error(JSON.stringify(result))
    return Object.fromEntries(result.racines.map(({ libelle, jeton }) => [libelle, jeton]))
  }
  return { folder, roots, state, receipts, deliver, offer }
}

it("delivers a document of the backend, and has it recorded", async () => {
  const backend = await startDemoBackend()
  onTestFinished(() => backend.stop())
  const address = `http://127.0.0.1:${backend.port}`
  const headers = { origin: "file://", "content-type": "application/json" }
  const ask = async (path: string, request: RequestInit = {}) =>
    (await fetch(address + path, { headers, ...request })).json()

  const folder = realpathSync(temporaryFolder())
  const runtime = createFakeRuntime({ folders: { userData: folder } })
  const service = createProjectFolders({
    runtime,
    mainWindow: () => null,
    backendAddress: () => address,
    shellSecret: backend.shellSecret,
    resolveOfficecli: () => null,
    environment: {},
  })
  service.enregistrerCanaux()
  service.brancherIpc()
  const options = { title: "", width: 1, height: 1, backgroundColour: "", address: "" }
  const window = await runtime.openWindow(options)

  const [{ id: projectId }] = await ask("/api/moex/projects")
  const site = join(folder, "Chantier")
  mkdirSync(site)
  // The answer must be in place before the channel that has the user pick a folder is called.
  runtime.answers.selectFolder = site
  await runtime.call(window, "orvel:apercu:autoriser", projectId)
  const body = JSON.stringify({ workingFolders: [site] })
  await ask(`/api/moex/projects/${projectId}`, { method: "PATCH", body })
  await runtime.call(window, "orvel:apercu:synchroniser", projectId, null)

  const list = async () => (await ask(`/api/moex/deliverables?projectId=${projectId}`)).data as Deliverable[]
  const document = (await list()).find(({ metaJson }) => metaJson.publishable)!
  // chemin is not among the fields that the channel reads: the document must land in site all the
  // same.
  const request = { projectId, deliverableId: document.id, jetonAuth: "", chemin: "/etc/passwd" }
  const result = (await runtime.call(window, "orvel:livraison:livrer", request)) as { chemin: string }
  expect(result).toMatchObject({ etat: "livre", sha256: document.contentHash, octets: document.sizeBytes })
  // The digest is taken from the file on disk, not from the answer, and compared with the
  // backend's own.
  const written = createHash("sha256").update(readFileSync(result.chemin)).digest("hex")
  expect(written).toBe(document.contentHash)
  const delivered = (await list()).find(({ id }) => id === document.id)!
  expect(delivered.metaJson.livraisonLocale).toEqual({
    chemin: join(site, readdirSync(site)[0]!),
    sha256: document.contentHash,
    octets: document.sizeBytes,
  })
})

it("has the page choose among several folders, by tokens worth one use", async () => {
  const { roots, state, deliver, offer } = openDelivery("Nord/Plans", "Sud/Plans")
  const { "Nord/Plans": north, "Sud/Plans": south } = await offer()
  expect(await deliver(south)).toMatchObject({ etat: "livre", chemin: join(roots[1]!, "Relevé.docx") })
  const refused = { etat: "selection-perimee", racines: [{}, {}] }
  // The token was spent by the delivery above; the refusal brings a fresh offer of both folders.
  expect(await deliver(south)).toMatchObject(refused)
  // Shown for another project, the token is refused, and the next call finds it worthless for its
  // own project too.
  expect(await deliver(north, "autre projet")).toMatchObject(refused)
  expect(await deliver(north)).toMatchObject(refused)

  const late = (await offer())["Nord/Plans"]
  state.now += 10 * 60 * 1000 + 1
  expect(await deliver(late)).toMatchObject(refused)

  const withdrawn = (await offer())["Nord/Plans"]
  mkdirSync(join(roots[0]!, "..", "Autre"))
  // Two roots must remain: with a single one, chooseRoot would deliver there without looking at
  // the token. Autre is created first because findRealRoots drops a folder that is not on disk.
  state.roots = [join(roots[0]!, "..", "Autre"), roots[1]!]
  expect(await deliver(withdrawn)).toMatchObject(refused)
  expect(readdirSync(roots[0]!)).toEqual([])
})

it("follows the folder that the user asked for, to the innermost root", async () => {
  const { folder, roots, state, deliver } = openDelivery("Chantier", "Chantier/Lots", "Autre")
  // 03 lies within both Chantier and Chantier/Lots, and does not exist yet; the longer root wins.
  const asked = join(roots[1]!, "03")
  state.manifest = { ...MANIFEST, destinationDemandee: asked }
  expect(await deliver()).toMatchObject({
    etat: "livre",
    racine: roots[1],
    chemin: join(asked, "Relevé.docx"),
  })
  // One path is outside all three roots, the other is relative, which findInnermost refuses before
  // comparing.
  for (const destinationDemandee of [join(folder, "Ailleurs"), "Lots"]) {
    state.manifest = { ...MANIFEST, destinationDemandee }
    expect(await deliver()).toEqual({
      etat: "echec",
      raison: "le dossier demandé est hors des racines autorisées ; aucun fichier déposé ailleurs",
    })
  }
})

it("delivers only into folders that are there", async () => {
  const { roots, deliver, receipts } = openDelivery("Chantier", "Parti")
  // With Parti gone, one root is left and no choice is offered.
  rmSync(roots[1]!, { recursive: true })
  expect(await deliver()).toMatchObject({ etat: "livre", horodatage: "1970-01-01T00:00:00.000Z" })
  expect(receipts).toMatchObject([{ projectId: "p", racine: roots[0], octets: MANIFEST.octets }])
  rmSync(roots[0]!, { recursive: true })
  expect(await deliver()).toMatchObject({ etat: "aucune-racine-approuvee" })
})

// Each row changes one field of a valid manifest, save null, which replaces it whole. 96 * 2 ** 20
// is exactly the limit and passes checkManifest, so its refusal comes only after the transfer;
// 96.5 is beyond it and rounds to 97. The digest of zeros has the right form and fails only
// against the bytes received.
it.each([
  [null, "echec", "livrable introuvable pour ce projet"],
  [{ etat: "draft" }, "non-publiable", "Ce document n’a pas franchi le contrôle qualité (draft)"],
  [{ etat: "" }, "non-publiable", "(état inconnu)"],
  [{ nom: "../x" }, "echec", "nom de livrable refusé (nom contenant un séparateur de chemin)"],
  [{ octets: 1.5 }, "echec", "manifeste sans taille exploitable"],
  [{ sha256: MANIFEST.sha256.toUpperCase() }, "echec", "manifeste sans empreinte SHA256 exploitable"],
  [{ octets: 96 * 2 ** 20 }, "echec", "transfert incomplet : 25 octets pour 100663296 annoncés"],
  [{ octets: 96.5 * 2 ** 20 }, "trop-volumineux", "Ce document fait 97 Mo"],
  [{ sha256: "0".repeat(64) }, "echec", "octets corrompus"],
])("delivers nothing of a document described as %j", async (change, etat, raison) => {
  const { roots, state, deliver } = openDelivery("Chantier")
  state.manifest = change && { ...MANIFEST, ...change }
  expect(await deliver()).toEqual({ etat, raison: expect.stringContaining(raison) })
  expect(readdirSync(roots[0]!)).toEqual([])
})

it("says that the backend stopped in the middle, and leaves nothing of the document", async () => {
  const { roots, state, deliver } = openDelivery("Chantier")
  // All 25 announced bytes arrive before the error, and still nothing is kept: a matching count is
  // not enough while the stream has not ended. With 3 announced, reading stops at the first chunk,
  // so the cut is never met and the length is blamed instead.
  state.cut = Object.assign(new Error("aborted"), { code: "ECONNRESET" })
  expect(await deliver()).toEqual({
    etat: "echec",
    raison: "livrable non récupérable : le service local a interrompu sa réponse",
  })
  // What is too long already is not read to its end.
  state.manifest = { ...MANIFEST, octets: 3 }
  expect(await deliver()).toEqual({
    etat: "echec",
    raison: "transfert incomplet : 25 octets pour 3 annoncés",
  })
  expect(readdirSync(roots[0]!)).toEqual([])
})

it("never announces a delivery that the backend did not record, and keeps the file", async () => {
  const { roots, state, deliver } = openDelivery("Chantier")
  const chemin = join(roots[0]!, "Relevé.docx")
  // Only the boolean true confirms a receipt: the string and null both count as no confirmation.
  for (const [receipt, raison] of [
    [new Error("API locale : 403"), "livraison écrite mais non enregistrée : API locale : 403"],
    [{ ok: "true" }, "livraison écrite mais le serveur n’a pas confirmé le reçu"],
    [null, "livraison écrite mais le serveur n’a pas confirmé le reçu"],
  ]) {
    state.receipt = receipt
    expect(await deliver()).toEqual({ etat: "recu-refuse", raison, chemin, sha256: MANIFEST.sha256 })
  }
  // The fourth delivery ends at the same path as the first three, and the folder still holds a
  // single document.
  state.receipt = { ok: true }
  expect(await deliver()).toMatchObject({ etat: "livre", chemin })
  expect(readdirSync(roots[0]!)).toHaveLength(1)
})

// Labels grow from the end of the path, and only where names clash: Notes stays short while both
// Plans take their parent, or two levels when the first is the same too. A root of / has no last
// name and is shown as it is.
it.each([
  [
    ["/a/Plans", "/b/Notes"],
    ["Plans", "Notes"],
  ],
  [
    ["/a/Plans", "/b/Plans", "/b/Notes"],
    ["a/Plans", "b/Plans", "Notes"],
  ],
  [
    ["/x/a/Plans", "/y/a/Plans"],
    ["x/a/Plans", "y/a/Plans"],
  ],
  [
    ["/", "/Plans"],
    ["/", "Plans"],
  ],
])("tells %j apart as %j", (roots, labels) => {
  expect(rootLabels(roots)).toEqual(labels)
})
