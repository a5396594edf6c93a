// @vitest-environment happy-dom
import { act, cleanup, render, renderHook, screen } from "@testing-library/react"
import { afterEach, expect, test, vi } from "vitest"
import { Loaded } from "./Loaded.tsx"
import { singleFlight } from "./singleFlight.ts"
import { useReading } from "./useReading.ts"
import { useRecurringJob } from "./useRecurringJob.ts"

afterEach(() => {
  cleanup()
  // One test fakes the timers; the real ones have to be back for the next, even when that test
  // fails.
  vi.useRealTimers()
})

/** Answers each call when the test says so. */
function heldCalls<Answer>() {
  // Kept in the order of the calls, so that a test can settle `calls[1]` before `calls[0]`.
  const calls: PromiseWithResolvers<Answer>[] = []
  const run = vi.fn((..._given: unknown[]) => {
    const call = Promise.withResolvers<Answer>()
    calls.push(call)
    return call.promise
  })
  return { calls, run }
}

test("the newest read wins, whatever the order of the answers", async () => {
  const { calls, run } = heldCalls<string>()
  const { result, rerender } = renderHook(({ project }) => useReading(project, run), {
    initialProps: { project: "a" },
  })
  // Mounting has already made `calls[0]`; this second read of the same key aborts it, so its late
  // answer is dropped.
  act(() => void result.current.reload())
  await act(async () => calls[1]!.resolve("second"))
  await act(async () => calls[0]!.resolve("first"))
  expect(result.current.data).toBe("second")

  rerender({ project: "b" })
  expect(result.current).toMatchObject({ data: undefined, isReading: true })
  // Coming back to "a" reads it anew instead of reviving "second": `calls[2]` was for "b",
  // `calls[3]` is for this return.
  rerender({ project: "a" })
  await act(async () => calls[3]!.resolve("third"))
  // This failure belongs to the abandoned "b": its signal is aborted, so no error is noted over
  // "third".
  await act(async () => calls[2]!.reject(new Error("too late")))
  expect(result.current).toMatchObject({ data: "third", error: undefined, isReading: false })
  expect(run.mock.calls.map(([key]) => key)).toEqual(["a", "a", "b", "a"])
})

test("a failure is told in words and mended by « Réessayer », what was read staying on screen", async () => {
  const { calls, run } = heldCalls<string>()
  function Page() {
    const reading = useReading("journal", run)
    return (
      <Loaded reading={reading} action="charger le journal">
        {(text) => <p onClick={() => void reading.reload()}>{text}</p>}
      </Loaded>
    )
  }
  render(<Page />)
  expect(screen.getByRole("status").textContent).toBe("Chargement…")
  await act(async () => calls[0]!.reject(new Error("500")))
  expect(screen.getByRole("alert").textContent).toMatch(/^Impossible de charger le journal/)
  act(() => screen.getByText("Réessayer").click())
  // The error is kept until a read succeeds, but `Loaded` hides it while the new read is under
  // way.
  expect(screen.queryByRole("alert")).toBeNull()
  await act(async () => calls[1]!.resolve("Trois notes"))
  act(() => screen.getByText("Trois notes").click())
  // A failed read notes its error without touching `data`, so the text and the alert stand
  // together.
  await act(async () => calls[2]!.reject(new Error("500")))
  expect(screen.getByText("Trois notes")).toBeDefined()
  expect(screen.getByRole("alert")).toBeDefined()
})

test("a run is shared until it ends, failed or not", async () => {
  const { calls, run } = heldCalls<string>()
  const shared = singleFlight(run)
  // The second call comes before the run has settled and gets the same promise, so `run` has been
  // called once.
  const [first, second] = [shared(), shared()]
  calls[0]!.reject(new Error("down"))
  await expect(first).rejects.toThrow("down")
  await expect(second).rejects.toThrow("down")
  // The shared promise was cleared when the run failed, so this call starts a second one.
  void shared()
  expect(run).toHaveBeenCalledTimes(2)
})

test("a job runs at once, at each period and on focus, until it is switched off", () => {
  vi.useFakeTimers()
  const job = vi.fn()
  const { rerender } = renderHook(({ enabled }) => useRecurringJob(job, 60_000, { enabled }), {
    initialProps: { enabled: true },
  })
  vi.advanceTimersByTime(120_000)
  window.dispatchEvent(new Event("focus"))
  // One run on mounting, two for the periods of 60,000 ms within 120,000, and one on focus.
  expect(job).toHaveBeenCalledTimes(4)
  rerender({ enabled: false })
  vi.advanceTimersByTime(120_000)
  window.dispatchEvent(new Event("focus"))
  // Switching off has cleared the interval and removed the listener, so the count stays at four.
  expect(job).toHaveBeenCalledTimes(4)
})
