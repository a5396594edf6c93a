/*
 * Runs request channels under fake timers, so that waits of up to a minute pass at once. Caller
 * and answering side share one page: messages loop back, and a test answers by registering a
 * provider or by listening for the picker's requests. The record of provided channels outlasts
 * each test, so the first one relies on nobody here providing `open-dev-tools`.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { emitOnBridge } from "./bridge.ts"
import { wrapBridgeProvider } from "./channels.ts"
import { ipcBridge } from "./ipcBridge.ts"
import { showOpenCallback, showOpenRequests } from "./showOpenRequests.ts"

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test("a channel without provider is refused after a short wait, and reported once", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {})
  // Two calls, because each must be refused while the warning is printed only for the first.
  const calls = [1, 2].map(() =>
    ipcBridge.application.openDevTools.invoke().catch((error: Error) => error.message),
  )
  // The whole wait for a provider: a pause of 50 ms, fourteen of 100, and a last one of 50.
  await vi.advanceTimersByTimeAsync(1_500)
  const refusal = "Fonction indisponible dans cette version (« open-dev-tools »)."
  expect(await Promise.all(calls)).toEqual([refusal, refusal])
  expect(warn).toHaveBeenCalledOnce()
})

test("a provider that comes a moment after the call answers it, and its failure reaches the caller", async () => {
  // The failing provider is also logged by the bridge, which would clutter the output.
  vi.spyOn(console, "error").mockImplementation(() => {})
  const channel = wrapBridgeProvider<number, number>("late")
  const answers = [4, -4].map((number) => channel.invoke(number).catch((error: Error) => error.message))
  // The waiting calls look for a provider at 50, 150, 250 and 350 ms. One registered at 300 is
  // therefore found 50 ms later.
  await vi.advanceTimersByTimeAsync(300)
  channel.provider(async (number) => {
    if (number < 0) throw new Error("Nombre négatif.")
    return Math.sqrt(number)
  })
  await vi.advanceTimersByTimeAsync(50)
  expect(await Promise.all(answers)).toEqual([2, "Nombre négatif."])
})

test("an answer is awaited thirty seconds, and a turn of the assistant as long as it takes", async () => {
  // `setTimeout` hands its third argument to `resolve`, so the answer comes one second past the
  // usual limit.
  const slow = () => new Promise<never>((resolve) => setTimeout(resolve, 31_000, { success: true }))
  ipcBridge.fs.readFile.provider(slow)
  ipcBridge.conversation.sendMessage.provider(slow)
  const reading = ipcBridge.fs.readFile
    .invoke({ projectId: "p", path: "/a" })
    .catch((error: Error) => error.message)
  const turn = ipcBridge.conversation.sendMessage.invoke({ conversation_id: "c", msg_id: "m", input: "" })
  // The read is rejected at 30 000 ms and its late answer finds no listener; `chat.send.message`
  // is among the long calls and has no timer.
  await vi.advanceTimersByTimeAsync(31_000)
  expect(await reading).toContain("n’a pas répondu à temps")
  expect(await turn).toEqual({ success: true })
})

test("the folder picker provides `show-open` while it is shown, however long the user takes", async () => {
  const asked: unknown[] = []
  const hide = showOpenRequests.on(({ id, properties }) => {
    asked.push(properties)
    // Answers with the callback message itself, without a provider function; any value that is not
    // a marked failure reaches the caller as it is.
    setTimeout(() => emitOnBridge(showOpenCallback(id), ["/plans"]), 60_000)
  })
  const choice = ipcBridge.dialog.showOpen.invoke({ properties: ["openDirectory"] })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await choice).toEqual(["/plans"])
  expect(asked).toEqual([["openDirectory"]])

  hide()
  vi.spyOn(console, "warn").mockImplementation(() => {})
  // With the picker hidden the channel counts as unprovided again, so this call waits the full 1
  // 500 ms and is refused.
  const refused = ipcBridge.dialog.showOpen.invoke({}).catch((error: Error) => error.message)
  await vi.advanceTimersByTimeAsync(1_500)
  expect(await refused).toContain("show-open")
})
