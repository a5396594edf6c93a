// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest"

const BENIGN = "ResizeObserver loop completed with undelivered notifications."

let observed: ResizeObserverCallback
/**
 * Keeps the callback that the patched subclass hands to `super`, so that a test can deliver
 * entries by hand.
 */
const Native = class {
  constructor(callback: ResizeObserverCallback) {
    observed = callback
  }
  observe() {}
  unobserve() {}
  disconnect() {}
}
// The patches extend the observer and bind the `console.error` they find when installed, so both
// fakes must be in place before the import.
window.ResizeObserver = Native as unknown as typeof ResizeObserver
const printed = vi.spyOn(console, "error").mockImplementation(() => {})
await import("./installWindowPatches.ts")

afterEach(() => vi.useRealTimers())

/**
 * `dispatchEvent` returns false once a cancelable event had its default prevented: false here
 * means silenced.
 */
const fail = (message: string) => window.dispatchEvent(new ErrorEvent("error", { message, cancelable: true }))

test("listeners hear of real errors only, and can be removed", () => {
  const heard = vi.fn()
  window.addEventListener("error", heard)
  expect(fail(BENIGN)).toBe(false)
  expect(heard).not.toHaveBeenCalled()
  expect(fail("x is undefined")).toBe(true)
  expect(heard).toHaveBeenCalledOnce()
  window.removeEventListener("error", heard)
  fail("x is undefined")
  expect(heard).toHaveBeenCalledOnce()
})

test("the console drops the notice alone", () => {
  console.error("Uncaught", new Error(BENIGN))
  console.error("Uncaught", "x is undefined")
  expect(printed.mock.calls).toEqual([["Uncaught", "x is undefined"]])
})

test("sizes are told once a frame, the latest of each element", () => {
  vi.useFakeTimers()
  const sizes = (entries: Record<string, number>) =>
    Object.entries(entries).map(([target, width]) => ({
      target,
      contentRect: { width },
    })) as unknown[] as ResizeObserverEntry[]
  const told = vi.fn()
  const observer = new ResizeObserver((entries) => told(entries.map(({ contentRect }) => contentRect.width)))
  // No frame runs between the two deliveries, so `b: 3` replaces `b: 2` and the callback is called
  // once, with 1 and 3.
  observed(sizes({ a: 1, b: 2 }), observer)
  observed(sizes({ b: 3 }), observer)
  vi.advanceTimersByTime(50)
  expect(told.mock.calls).toEqual([[[1, 3]]])
  observed(sizes({ a: 4 }), observer)
  // Disconnecting drops the width 4 still waiting for its frame, so the count of calls stays at
  // one.
  observer.disconnect()
  vi.advanceTimersByTime(50)
  expect(told).toHaveBeenCalledOnce()
})
