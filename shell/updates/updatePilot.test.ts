/*
 * Drives the pilot with an engine that is a bare emitter, and looks at the states it publishes and
 * returns. `createPilot` adds a window and dialogs from a fake runtime, and a clock moved by hand
 * that makes the pilot's delays pass at once. The table plays sequences of engine events; the
 * tests after it cover shared searches, the restart, mandatory versions and a system that unpacks
 * by itself.
 */
import { EventEmitter } from "node:events"
import { beforeEach, expect, test, vi } from "vitest"
import type { UpdateState } from "#common/desktop/orvelDesktop.ts"
import { handClock } from "#mail-bridges/testing/testEnvironment.ts"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import type { NativeUpdater, UpdateEngineEvents } from "./updateEngine.ts"
import { creerPilote } from "./updatePilot.ts"

beforeEach(() => {
  vi.spyOn(console, "log").mockReturnValue()
  vi.spyOn(console, "error").mockReturnValue()
})

async function createPilot(options: { minimum?: string; natif?: NativeUpdater } = {}) {
  // Kept in an object that `lireMinimum` reads anew at each call, so a test can raise the minimum
  // between two checks.
  const surroundings = { minimum: options.minimum ?? null }
  const { dialogs, shownDialogs, openWindow } = createFakeRuntime()
  const moteur = Object.assign(new EventEmitter<UpdateEngineEvents>(), {
    check: vi.fn(async () => {}),
    quitAndInstall: vi.fn(),
  })
  const clock = handClock()
  const published: UpdateState[] = []
  const fenetre = await openWindow({ title: "", width: 1, height: 1, backgroundColour: "", address: "" })
  const pilot = creerPilote({
    moteur,
    natif: options.natif,
    versionInstallee: "1.0.0",
    lireMinimum: async () => surroundings.minimum,
    fenetre,
    dialogs,
    clock,
    publier: (etat) => void published.push(etat),
  })
  const told = () => shownDialogs.map(({ options }) => (options as { text: string }).text)
  return { pilot, moteur, clock, published, surroundings, dialogs, told }
}

/**
 * One tuple for each event, its name followed by its own arguments: the compiler refuses a row
 * whose payload doesn't fit its event.
 */
type Happening = {
  [Name in keyof UpdateEngineEvents]: [Name, ...UpdateEngineEvents[Name]]
}[keyof UpdateEngineEvents]

const FOUND: Happening[] = [["checking"], ["available", "1.1.0"]]
const READY: Happening[] = [...FOUND, ["downloaded", "1.1.0"]]

// Each row starts from a new pilot and looks at the last state only. Progress comes out whole and
// stops at 100: 33.4 gives 33, and 130 gives 100. Once a version is ready, a failing feed, a
// withdrawal or a newer version still on its way leaves it ready; only a newer one that has been
// downloaded takes its place.
test.each<[string, Happening[], Partial<UpdateState>]>([
  ["a check starts", [["error", new Error("x")], ["checking"]], { phase: "recherche", erreur: null }],
  ["nothing new", [["checking"], ["upToDate"]], { phase: "a-jour", verifieLe: "2026-03-09T08:00:00.000Z" }],
  ["something new", FOUND, { phase: "telechargement", versionDisponible: "1.1.0", pourcentage: 0 }],
  ["a third of it", [...FOUND, ["progress", 33.4]], { phase: "telechargement", pourcentage: 33 }],
  ["more than all of it", [...FOUND, ["progress", 130]], { pourcentage: 100 }],
  [
    "a second check meanwhile",
    [...FOUND, ["progress", 50], ["checking"]],
    { phase: "telechargement", pourcentage: 50 },
  ],
  [
    "a cut line",
    [...FOUND, ["error", new Error("ECONNRESET")]],
    { phase: "erreur", pourcentage: null, erreur: "ECONNRESET" },
  ],
  [
    "a failure without a word",
    [["error", new Error()]],
    { phase: "erreur", erreur: "Installation impossible" },
  ],
  ["all of it", READY, { phase: "pret", versionDisponible: "1.1.0", pourcentage: 100 }],
  ["ready, and the feed fails", [...READY, ["error", new Error("x")]], { phase: "pret", erreur: null }],
  [
    "ready, and withdrawn",
    [...READY, ["checking"], ["upToDate"]],
    { phase: "pret", versionDisponible: "1.1.0" },
  ],
  [
    "ready, and a newer one comes",
    [...READY, ["available", "1.2.0"], ["progress", 5]],
    { phase: "pret", versionDisponible: "1.1.0" },
  ],
  [
    "ready, and a newer one is there",
    [...READY, ["available", "1.2.0"], ["downloaded", "1.2.0"]],
    { phase: "pret", versionDisponible: "1.2.0" },
  ],
])("%s", async (_case, happenings, expected) => {
  const { pilot, moteur, published } = await createPilot()
  // TypeScript can't match a name with its arguments across the whole union, so the cast picks one
  // member; the real tuple is what gets emitted.
  for (const happening of happenings) moteur.emit(...(happening as ["checking"]))
  expect(pilot.etat()).toMatchObject({ versionInstallee: "1.0.0", obligatoire: false, ...expected })
  // A page that asks and a page that was told must see the same state.
  expect(published.at(-1)).toEqual(pilot.etat())
})

test("searches once for all who ask, and says when there was no verdict", async () => {
  const { pilot, moteur, published } = await createPilot()
  // Called without waiting in between, all three share a single check by the engine.
  const answers = await Promise.all([pilot.rechercher(), pilot.controler(), pilot.rechercher()])
  expect(moteur.check).toHaveBeenCalledOnce()
  // This engine's `check` ends without any event. With no verdict, the phase returns to `inactif`
  // instead of staying at `recherche`.
  expect(answers[0]).toMatchObject({ phase: "inactif" })
  expect(published.map(({ phase }) => phase)).toEqual(["recherche", "recherche", "inactif"])

  // A check that rejects doesn't reject for the one who asked: the message arrives in the state.
  moteur.check.mockRejectedValueOnce(new Error("getaddrinfo ENOTFOUND"))
  expect(await pilot.rechercher()).toMatchObject({ phase: "erreur", erreur: "getaddrinfo ENOTFOUND" })
})

test("installs once, only what is ready, and tells when the application doesn't quit", async () => {
  const { pilot, moteur, clock } = await createPilot()
  expect(pilot.installer()).toMatchObject({ ok: false, raison: "pas-pret", etat: { phase: "inactif" } })
  moteur.emit("downloaded", "1.1.0")
  expect(pilot.installer()).toMatchObject({ ok: true, etat: { phase: "installation" } })
  // Asking again during the installation is accepted, but must not lead to a second
  // `quitAndInstall`.
  expect(pilot.installer()).toMatchObject({ ok: true })
  // The answer comes before the engine is called, which waits for the clock, here with a delay of
  // 0.
  expect(moteur.quitAndInstall).not.toHaveBeenCalled()
  clock.advance(0)
  expect(moteur.quitAndInstall).toHaveBeenCalledOnce()

  // No check starts while an installation is under way.
  await pilot.controler()
  expect(moteur.check).not.toHaveBeenCalled()
  // If the application is still running after 30 seconds, the restart counts as failed, and
  // searching is possible again.
  clock.advance(30_000)
  expect(pilot.etat()).toMatchObject({
    phase: "erreur",
    erreur: "Le redémarrage pour installer la mise à jour n’a pas abouti.",
  })
  await pilot.rechercher()
  expect(moteur.check).toHaveBeenCalledOnce()

  moteur.emit("downloaded", "1.1.0")
  // An engine that throws is called from a timer, with no caller left to catch it, so its message
  // has to end up in the state.
  moteur.quitAndInstall.mockImplementation(() => {
    throw new Error("EACCES")
  })
  pilot.installer()
  clock.advance(0)
  expect(pilot.etat()).toMatchObject({ phase: "erreur", erreur: "EACCES" })
})

test("under the minimum, warns, then restarts as soon as the user has read it", async () => {
  const { pilot, moteur, clock, told } = await createPilot({ minimum: "1.0.1" })
  // Like the real engine, this one announces the version before its `check` settles.
  moteur.check.mockImplementation(async () => void moteur.emit("available", "1.1.0"))
  expect(await pilot.rechercher()).toMatchObject({ phase: "telechargement", obligatoire: true })
  expect(told()).toEqual(["Une nouvelle version de Orvel (1.1.0) est obligatoire."])
  moteur.emit("downloaded", "1.1.0")
  // The restart follows the answer to the second dialog, which comes through promises and not
  // through the clock.
  await vi.waitUntil(() => pilot.etat().phase === "installation")
  expect(told()).toHaveLength(2)
  clock.advance(0)
  expect(moteur.quitAndInstall).toHaveBeenCalledOnce()
})

test("asks for the restart, once, when the version that waits becomes mandatory", async () => {
  const { pilot, moteur, surroundings, dialogs } = await createPilot()
  // Both events within one check, as the real engine emits them for a version that already waits.
  moteur.check.mockImplementation(async () => {
    moteur.emit("available", "1.1.0")
    moteur.emit("downloaded", "1.1.0")
  })
  await pilot.controler()
  // Settled by hand, this promise keeps the dialog open for as long as the test needs.
  const read = Promise.withResolvers<number>()
  const messageBox = vi.spyOn(dialogs, "messageBox").mockReturnValue(read.promise)
  surroundings.minimum = "1.1.0"
  // The first of these checks finds the new minimum and opens the dialog. The second comes while
  // it is still open and must not open another.
  await pilot.controler()
  await pilot.controler()
  expect(messageBox).toHaveBeenCalledOnce()
  expect(messageBox.mock.lastCall![0].buttons).toEqual(["Redémarrer maintenant"])
  // The version is mandatory, yet nothing restarts until the dialog has been answered.
  expect(pilot.etat()).toMatchObject({ phase: "pret", obligatoire: true })
  read.resolve(0)
  await vi.waitUntil(() => pilot.etat().phase === "installation")
})

test("waits for a system that unpacks by itself, three minutes at most", async () => {
  const natif: NativeUpdater = new EventEmitter()
  const { pilot, moteur, clock } = await createPilot({ natif })
  // With nothing downloaded, the system's `ready` has nothing to refer to and is ignored.
  natif.emit("ready")
  expect(pilot.etat().phase).toBe("inactif")
  // With a native updater, a finished download leads only to `preparation`; the system's own
  // `ready` makes it `pret`.
  moteur.emit("downloaded", "1.1.0")
  expect(pilot.etat()).toMatchObject({ phase: "preparation", versionDisponible: "1.1.0" })
  natif.emit("ready")
  expect(pilot.etat().phase).toBe("pret")

  // A newer download starts the preparation again, even from `pret`, and with it a new wait of
  // three minutes.
  moteur.emit("downloaded", "1.2.0")
  clock.advance(180_000)
  expect(pilot.etat()).toMatchObject({
    phase: "erreur",
    erreur: "La préparation de la mise à jour n’a pas abouti.",
  })
  // Coming after the time ran out, `ready` doesn't undo the failure.
  natif.emit("ready")
  expect(pilot.etat().phase).toBe("erreur")
})
