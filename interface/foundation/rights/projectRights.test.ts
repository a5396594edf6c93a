// @vitest-environment happy-dom
import { act, cleanup, renderHook } from "@testing-library/react"
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { dispatchWindowEvent } from "../state/windowEvents.ts"
import { useMesDroits } from "./projectRights.ts"

/**
 * Builds fresh rights each time, so the expectations below compare contents and not references.
 */
const droits = (level: string) => ({
  modules: { journal: level },
  permissions: [],
  interne: true,
  archive: false,
})

/**
 * One pending answer for each request, in sending order, so that a test chooses when each is
 * answered, even out of order.
 */
const answers: PromiseWithResolvers<Response>[] = []
const send = vi.fn<(address: string) => Promise<Response>>(() => {
  const answer = Promise.withResolvers<Response>()
  answers.push(answer)
  return answer.promise
})

/**
 * Advancing by 0 ms inside `act` lets the promises behind the answer settle and the hooks render
 * before the test looks at them.
 */
async function answer(index: number, mesDroits: object | null, status = 200) {
  await act(async () => {
    answers[index]!.resolve(Response.json({ mesDroits }, { status }))
    await vi.advanceTimersByTimeAsync(0)
  })
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal("fetch", send)
})
afterEach(() => {
  cleanup()
  // The maps of projectRights.ts outlive a test, and this event empties them. It comes after
  // `cleanup`, since a project still watched would be read again at once.
  dispatchWindowEvent("orvel:session")
  vi.useRealTimers()
  vi.unstubAllGlobals()
  send.mockClear()
  answers.length = 0
})

test("screens of one project share one reading, whose failure is mended every five seconds while it is shown", async () => {
  const first = renderHook(() => useMesDroits("a/b"))
  const second = renderHook(() => useMesDroits("a/b"))
  await act(() => vi.advanceTimersByTimeAsync(0))
  expect(send.mock.calls.map(([address]) => address)).toEqual(["http://localhost:3100/api/operation/a%2Fb"])
  await answer(0, null, 503)
  expect(first.result.current).toBeNull()

  // The failure armed a retry because the project is watched; the shared timer sends one request
  // for both screens.
  await act(() => vi.advanceTimersByTimeAsync(5_000))
  await answer(1, droits("lecture"))
  expect([first.result.current, second.result.current]).toEqual([droits("lecture"), droits("lecture")])
  await act(() => vi.advanceTimersByTimeAsync(20_000))
  expect(send).toHaveBeenCalledTimes(2)
})

test("a project left while its rights could not be read is asked again at the next visit", async () => {
  const visit = renderHook(() => useMesDroits("2"))
  await act(() => vi.advanceTimersByTimeAsync(0))
  await answer(0, null, 500)
  // The last watcher leaving cancels the retry. The failure stored nothing in `known`, so the next
  // mount asks again.
  visit.unmount()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(send).toHaveBeenCalledTimes(1)

  const next = renderHook(() => useMesDroits("2"))
  await act(() => vi.advanceTimersByTimeAsync(0))
  await answer(1, droits("edition"))
  expect(next.result.current).toEqual(droits("edition"))
})

test("rights asked before a sign-out never reach the next user", async () => {
  const { result } = renderHook(() => useMesDroits("3"))
  await act(() => vi.advanceTimersByTimeAsync(0))
  await act(async () => {
    // The emptying forgets the pending load and, the hook still watching "3", starts request 1.
    dispatchWindowEvent("orvel:session")
    await vi.advanceTimersByTimeAsync(0)
  })
  await answer(1, droits("lecture"))
  // The older answer comes last: its load is no longer the one in `loads`, so "edition" is
  // dropped.
  await answer(0, droits("edition"))
  expect(result.current).toEqual(droits("lecture"))
})
