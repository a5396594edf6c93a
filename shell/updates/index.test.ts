/*
 * Drives the updates through the channels that a page would use, with a fake runtime, a clock
 * moved by hand and an engine that is a bare emitter. `createDesktop` registers the channels but
 * leaves `initAutoUpdater` to the tests, so that the state before it can be asked for too. The
 * tests cover the timetable of the checks and the reasons given when there will be none.
 */
import { EventEmitter } from "node:events"
import { beforeEach, expect, test, vi } from "vitest"
import { handClock } from "#mail-bridges/testing/testEnvironment.ts"
import { createFakeRuntime, type FakeRuntimeOptions } from "#runtime/testing/fakeRuntime.ts"
import { createUpdates } from "./index.ts"
import type { UpdateEngineEvents } from "./updateEngine.ts"

beforeEach(() => {
  vi.spyOn(console, "log").mockReturnValue()
  vi.spyOn(console, "error").mockReturnValue()
})

async function createDesktop(options: FakeRuntimeOptions = {}) {
  const runtime = createFakeRuntime(options)
  const address = "file:///interface/index.html"
  const page = { title: "", width: 1, height: 1, backgroundColour: "", address, bridgeScript: "" }
  await runtime.openWindow(page)
  const window = runtime.openedWindows[0]!
  const clock = handClock()
  const engine = Object.assign(new EventEmitter<UpdateEngineEvents>(), {
    check: vi.fn(async () => {}),
    quitAndInstall: vi.fn(),
  })
  const openEngine = vi.fn(() => engine)
  const updates = createUpdates(runtime, { clock, openEngine })
  updates.enregistrerPontMiseAJour()
  const ask = (gesture: string) => runtime.call(window, `orvel:maj:${gesture}`)
  return { updates, window, clock, engine, openEngine, ask }
}

test("searches after a minute, then every four hours, and tells every window", async () => {
  const { updates, window, clock, engine, ask } = await createDesktop()
  expect(await ask("etat")).toMatchObject({ phase: "indisponible", raison: "non-arme" })
  updates.initAutoUpdater(window)
  expect(await ask("etat")).toMatchObject({ phase: "inactif" })
  engine.emit("upToDate")
  expect(window.sent).toMatchObject([{ event: "orvel:maj:etat", payload: { phase: "a-jour" } }])

  const checks: number[] = []
  // Added up, these are 1, 239, 240 and 480 minutes. The second check comes at 240 and not at 241,
  // because the four hours count from `initAutoUpdater` and not from the first check.
  for (const minutes of [1, 238, 1, 240]) {
    clock.advance(minutes * 60_000)
    // Lets pending promises run before the calls are counted.
    await new Promise((resolve) => setImmediate(resolve))
    checks.push(engine.check.mock.calls.length)
  }
  expect(checks).toEqual([1, 1, 2, 3])
})

test("says why nothing will be updated", async () => {
  const fromSources = await createDesktop({ packaged: false })
  fromSources.updates.initAutoUpdater(fromSources.window)
  expect(await fromSources.ask("rechercher")).toMatchObject({ raison: "non-empaquete" })
  // The engine isn't even opened when the application runs from its sources.
  expect(fromSources.openEngine).not.toHaveBeenCalled()

  const broken = await createDesktop()
  broken.openEngine.mockImplementation(() => {
    throw new Error("introuvable")
  })
  // An engine that can't be opened doesn't make this throw: the channels go on answering, and give
  // `moteur-absent` as the reason.
  broken.updates.initAutoUpdater(broken.window)
  expect(await broken.ask("installer")).toMatchObject({
    ok: false,
    raison: "indisponible",
    etat: { phase: "indisponible", raison: "moteur-absent", versionInstallee: "1.0.0" },
  })
})
