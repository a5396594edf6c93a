/*
 * Follows one conversation through a start, an end and a second start, counting what subscribers
 * are told.
 */
import { expect, test, vi } from "vitest"
import { runState, setRunIncident, setRunNarration, setRunning, subscribeRunState } from "./runState.ts"

test("a run keeps its first start, loses its narration at its end and its incident at the next start", () => {
  const told = vi.fn()
  const stop = subscribeRunState(told)
  setRunNarration("c", "trop tôt")
  setRunning("c", true, 100)
  setRunning("c", true, 200)
  setRunNarration("c", "Lecture du dossier")
  setRunNarration("c", "Lecture du dossier")
  // The early narration and the second start changed nothing, hence 100 and not 200.
  expect(runState("c")).toEqual({ enCours: true, debut: 100, narration: "Lecture du dossier" })
  setRunIncident("c", "Coupure")
  setRunning("c", false, 300)
  expect(runState("c")).toEqual({ enCours: false, debut: 100, fin: 300, incident: "Coupure" })
  // Four changes count: start, narration, incident and end. The three ignored calls tell nobody.
  expect(told).toHaveBeenCalledTimes(4)
  stop()
  setRunning("c", true, 400)
  expect(runState("c")).toEqual({ enCours: true, debut: 400 })
  expect(told).toHaveBeenCalledTimes(4)
})
