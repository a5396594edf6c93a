// @vitest-environment happy-dom
import { act, renderHook } from "@testing-library/react"
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { charsPerTick, markTypewriterDone, typedLength } from "./typewriter.ts"
import { useTypewriter } from "./useTypewriter.ts"

// Typing runs on an interval, so the tests move time by hand.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

/**
 * 1008 characters, enough to pass through several paces.
 */
const ANSWER = "Les relevés montent à quinze centimètres. ".repeat(24)
/**
 * Revealed lengths live in a map shared by the whole module; a new key for each view keeps tests
 * from resuming one another's text.
 */
let answers = 0

function type(targetContent: string, messageKey = `réponse ${++answers}`) {
  const view = renderHook(useTypewriter, { initialProps: { enabled: true, messageKey, targetContent } })
  const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms))
  const goOn = (text: string) => view.rerender({ enabled: true, messageKey, targetContent: text })
  return { ...view, messageKey, wait, goOn, length: () => view.result.current.length }
}

// In the first second, 40 steps of 8 characters reveal 320, plus the rest of the word. In the
// next, the pace drops to 4 once 500 or fewer remain, so about 256 follow.
test("an answer that comes at once is revealed by whole words, ever more slowly", () => {
  const { result, wait, length } = type(ANSWER)
  expect(length()).toBe(0)
  wait(1000)
  const first = length()
  expect(result.current).toMatch(/^Les relevés .*\S$/)
  expect(first).toBeGreaterThanOrEqual(320)
  wait(1000)
  expect(length() - first).toBeLessThan(320)
  wait(8000)
  expect(result.current).toBe(ANSWER)
})

test("a text that grows goes on from where it is; one that was replaced shows whole", () => {
  const { result, wait, goOn, length } = type("Les relevés")
  wait(1000)
  goOn("Les relevés montent à 15 cm")
  // No time has passed since the text grew, so nothing more shows yet.
  expect(length()).toBe("Les relevés".length)
  // The new text doesn't begin with what was shown, so typing on from there would mix the two.
  goOn("Réponse corrigée.")
  expect(result.current).toBe("Réponse corrigée.")
})

test("a row that comes back into view types nothing twice", () => {
  const { unmount, wait, length, messageKey } = type(ANSWER)
  wait(500)
  const shown = length()
  unmount()
  // The same key makes the second view start at the remembered length.
  expect(type(ANSWER, messageKey).length()).toBe(shown)
})

test("an address makes nobody wait, and a hidden window catches up", () => {
  // Far longer than the 24 characters a word may run ahead, so once reached the link shows whole
  // and counting resumes at its end.
  const link = `[notice](https://exemple.fr/${"a".repeat(300)})`
  const { result, wait } = type(`Voir la ${link} du fabricant`)
  wait(1000)
  expect(result.current).toContain(link)

  const late = type(ANSWER)
  // A single tick finds a minute gone by and makes up about 2400 steps of 25 ms, more than the
  // text needs.
  const inAMinute = performance.now() + 60_000
  vi.spyOn(performance, "now").mockReturnValue(inAMinute)
  late.wait(25)
  expect(late.result.current).toBe(ANSWER)
})

test("the pace follows what is waiting, and the memory of what was typed is bounded", () => {
  // The values sit around each threshold; the last gives (30000 - 1500) / 60 = 475.
  expect([60, 61, 201, 501, 1501, 30_000].map(charsPerTick)).toEqual([1, 2, 4, 8, 16, 475])
  markTypewriterDone("première", 5)
  // The map holds 1000 keys, so these push out the oldest, "première" included.
  for (let index = 0; index < 1000; index++) markTypewriterDone(`autre ${index}`, 5)
  expect([typedLength("première"), typedLength("autre 999")]).toEqual([0, 5])
})
