/*
 * Drives the queue, its limits and the exchange between windows over storages made for the test,
 * with a fixed clock and a spy that receives the warnings. Handing one storage to a second queue
 * plays a reload; giving two queues the same shared storage plays two windows. The console is
 * silenced because the queue logs its steps there.
 */
import { expect, test, vi } from "vitest"
import { safeStorage, type SafeStorage } from "#interface/foundation/storage/safeStorage.ts"
import { memoryStorage } from "../testing/memoryStorage.ts"
import { createCommandQueue } from "./createCommandQueue.ts"
import { createOtherWindows } from "./otherWindows.ts"
import { queueRejection, type QueuedCommand } from "./queuedCommands.ts"

vi.spyOn(console, "info").mockImplementation(() => {})
vi.spyOn(console, "error").mockImplementation(() => {})

const KEY = "conversation-command-queue/c"

function newStorage(): SafeStorage {
  const storage = memoryStorage()
  return safeStorage(() => storage)
}

/**
 * `storage` is what one window keeps, `shared` what the windows have in common.
 */
function openQueue(storage = newStorage(), shared = newStorage()) {
  const warn = vi.fn()
  const queue = createCommandQueue("c", {
    storage,
    now: () => 1,
    otherWindows: createOtherWindows(shared),
    warn,
  })
  const type = (input: string, files: string[] = []) => queue.enqueue({ input, files })
  const inputs = () => queue.get().items.map(({ input }) => input)
  return { storage, warn, queue, type, inputs }
}

function command(changes: Partial<QueuedCommand> = {}): QueuedCommand {
  return { id: "1", input: "a", files: [], createdAt: 1, ...changes }
}

test("commands leave one at a time, in the order given, and none while one is moved", async () => {
  const { queue, type, inputs } = openQueue()
  for (const input of ["a", "b", "c"]) type(input)
  const [first, , last] = queue.get().items
  queue.lockInteraction()
  // Puts the last command where the first stands: a, b, c becomes c, a, b. The lock holds back
  // startNext, not reordering.
  queue.reorder(last!.id, first!.id)
  const execute = vi.fn(async (_command: QueuedCommand) => {})
  await queue.startNext(execute)
  expect(execute).not.toHaveBeenCalled()

  queue.unlockInteraction()
  // The first call sets active before it waits for anything, so the second returns without a turn
  // and c alone leaves.
  await Promise.all([queue.startNext(execute), queue.startNext(execute)])
  expect([execute.mock.calls.map(([{ input }]) => input), inputs()]).toEqual([["c"], ["a", "b"]])
  await queue.startNext(execute)
  expect(inputs()).toEqual(["b"])
})

test("a command that cannot start comes back first, and waits through a reload, even in a full queue", async () => {
  const { storage, queue, type, warn } = openQueue()
  type("refusée")
  const turn = queue.startNext(async () => {
    // The refused command has already left the list, so all 20 fit; its return then makes 21, one
    // above the limit.
    for (let n = 0; n < 20; n++) type(`${n}`)
    throw new Error("refus")
  })
  await turn
  expect(warn.mock.calls).toEqual([["pausedAfterFailure"]])
  const again = openQueue(storage)
  expect(again.inputs()).toEqual(["refusée", ...Array.from({ length: 20 }, (_, n) => `${n}`)])
  const execute = vi.fn(async () => {})
  await again.queue.startNext(execute)
  expect(execute).not.toHaveBeenCalled()
  // Removing a command lifts the pause, so the next start goes through.
  again.queue.remove(again.queue.get().items[0]!.id)
  await again.queue.startNext(execute)
  expect(execute).toHaveBeenCalledOnce()
})

test("stopping a turn lets the next command leave, whatever becomes of the first", async () => {
  const { queue, type, inputs } = openQueue()
  type("a")
  type("b")
  const { promise, reject } = Promise.withResolvers<void>()
  const stopped = queue.startNext(() => promise)
  // Ends the turn before the rejection arrives; the failure then no longer belongs to the current
  // turn, and "a" is not given back.
  queue.resetActiveExecution("stop")
  reject(new Error("arrêté"))
  await stopped
  expect([inputs(), queue.get().isPaused]).toEqual([["b"], false])
})

test("two windows with the same queue send each command once", async () => {
  const shared = newStorage()
  const first = openQueue(newStorage(), shared)
  first.type("a")
  first.type("b")
  const copy = newStorage()
  // The copy carries the same command ids, by which one window recognises what the other has sent.
  copy.set(KEY, first.storage.get(KEY))
  const second = openQueue(copy, shared)
  let running = 0
  const execute = vi.fn(async (_command: QueuedCommand) => {
    // Would see 2 if both windows ran a command at the same time; the wait below leaves room for
    // such an overlap.
    expect(++running).toBe(1)
    await new Promise((resolve) => setTimeout(resolve, 5))
    running--
  })
  // In each round one window sends a command and the other merely drops its copy, so two rounds
  // empty both queues.
  for (let turn = 0; turn < 2; turn++)
    await Promise.all([first.queue.startNext(execute), second.queue.startNext(execute)])
  expect(execute.mock.calls.map(([{ input }]) => input)).toEqual(["a", "b"])
  expect([first.inputs(), second.inputs()]).toEqual([[], []])
})

// "é" takes two bytes in UTF-8: 7 × 20,000 × 2 makes 280,000 bytes, above the limit of 262,144,
// while 20 × 10,000 single-byte letters stay below it.
test.each([
  ["queueFull", Array.from({ length: 21 }, () => command())],
  ["emptyInput", [command({ input: " \n" })]],
  ["inputTooLong", [command({ input: "a".repeat(20_001) })]],
  ["tooManyFiles", [command({ files: Array.from({ length: 51 }, (_, n) => `${n}`) })]],
  ["queueTooLarge", Array.from({ length: 7 }, () => command({ input: "é".repeat(20_000) }))],
  [undefined, Array.from({ length: 20 }, () => command({ input: "a".repeat(10_000) }))],
])("%s", (reason, items) => {
  expect(queueRejection({ items, isPaused: false })).toBe(reason)
})

// NaN becomes null in JSON, so that command fails the check for a finite createdAt.
test.each([
  ["a refused one changes nothing", "{", []],
  ["damaged commands", JSON.stringify({ items: [command({ createdAt: NaN }), null, command()] }), ["a"]],
  [
    "more than a queue holds",
    JSON.stringify({ items: Array.from({ length: 25 }, (_, n) => command({ input: `${n}` })) }),
    Array.from({ length: 20 }, (_, n) => `${n}`),
  ],
])("a stored queue is read for what it is worth: %s", (_, stored, expected) => {
  const storage = newStorage()
  storage.set(KEY, stored)
  expect(openQueue(storage).inputs()).toEqual(expected)
})

test("a refused command says why and leaves the queue as it was; an emptied queue leaves nothing", () => {
  const { storage, warn, queue, type, inputs } = openQueue()
  type("a", ["/1", "", "/1"])
  expect(queue.get().items[0]!.files).toEqual(["/1"])
  expect([type(" "), warn.mock.calls, inputs()]).toEqual([null, [["emptyInput"]], ["a"]])
  queue.clear()
  // An empty queue is committed as null, so the key itself goes.
  expect(storage.keys()).toEqual([])
})
