// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { flushObservations, queueObservation, type ObservationEvent } from "./observationQueue.ts"
import { errorLocation, errorTypeName, observedScreenName } from "./observedNames.ts"
import { startScreenObservation } from "./startScreenObservation.ts"

// The fake clock also drives `Date.now()`, which the last test passes as `maintenant`, so
// advancing the timers moves the measured time with them.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test("a screen is named by its route, an error by its type and place", () => {
  expect(["#/operations/12?vue=lots", "", "#planning"].map(observedScreenName)).toEqual([
    "/operations/12",
    "/",
    "/planning",
  ])
  // A string has no `name`, and a name with spaces fails the letters-only pattern, so both fall
  // back to "Error" and no free text gets through.
  expect([new TypeError("secret"), "texte", { name: "Nom du client" }].map(errorTypeName)).toEqual([
    "TypeError",
    "Error",
    "Error",
  ])
  // The query has to be cut before the folders are split off: the other way round, the slash in
  // `?v=1/2` would make "2" the file name.
  expect(errorLocation("file:///home/claire/orvel/page.js?v=1/2", 12)).toBe("page.js:12")
  expect(errorLocation("C:\\mon dossier.js", 12)).toBeUndefined()
})

test("a burst keeps its first forty events, sent twenty at a time, and a refused batch is dropped", async () => {
  const burst = () => {
    for (let dureeMs = 0; dureeMs < 45; dureeMs++) queueObservation({ genre: "ecran", nom: "/", dureeMs })
  }
  const send = vi.fn<(events: ObservationEvent[]) => Promise<void>>(async () => {})
  burst()
  // Of 45 events queued, the last 5 find the queue full at 40 and are dropped.
  expect(await flushObservations(send)).toBe(40)
  expect(send.mock.calls.map(([events]) => events.length)).toEqual([20, 20])
  burst()
  // A batch leaves the queue before it is sent, so the refusal empties the queue too and the next
  // flush finds nothing.
  expect(await flushObservations(() => Promise.reject(new Error()))).toBe(0)
  expect(await flushObservations(send)).toBe(0)
})

test("a screen is timed to its last change; one left at once, or that never rests, is not", async () => {
  let changed = () => {}
  const sent: ObservationEvent[] = []
  window.location.hash = "#/quitte"
  startScreenObservation(window, {
    envoyer: async (events) => sent.push(...events),
    surChangement: (callback) => {
      changed = callback
      return () => void (changed = () => {})
    },
    maintenant: () => Date.now(),
    periodeMs: 30_000,
  })
  const go = (hash: string) => {
    window.location.hash = hash
    window.dispatchEvent(new Event("hashchange"))
  }
  // 500 ms is short of the 600 ms of calm a screen needs, so leaving now cancels its measure.
  vi.advanceTimersByTime(500)
  go("#/projets?tri=nom")
  vi.advanceTimersByTime(400)
  changed()
  vi.advanceTimersByTime(600)
  go("#/agite")
  // A change every 500 ms keeps restarting the 600 ms of calm, until the 20 s ceiling gives up
  // without a report.
  for (let elapsed = 0; elapsed < 21_000; elapsed += 500) {
    vi.advanceTimersByTime(500)
    changed()
  }
  window.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason: new RangeError() }))
  // This carries the clock from 22.5 s to 32.5 s, past the periodic flush at 30 s.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(sent).toEqual([
    { genre: "ecran", nom: "/projets", dureeMs: 400 },
    { genre: "erreur_ecran", nom: "/agite", type: "RangeError" },
  ])
})
