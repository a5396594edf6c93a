/*
 * Checks how a run turns the orchestrator's behaviour into the events and the result of a turn,
 * with small functions in the orchestrator's place. The events are collected as they are emitted,
 * and comparing the whole list of finish events proves both the reason and that there is just one.
 * The last tests cover a stop before sending and the tool results carried over after a question.
 */
import { expect, test, vi } from "vitest"
import type { ResponseStreamEvent } from "#interface/foundation/bridge/channelRecords.ts"
import type { RunSummary } from "../stream/sseMessagesClient.ts"
import { ConversationRun, type Orchestrator } from "./ConversationRun.ts"

const context = () => ({ conversationId: "c", tenantId: "local" as const, localFolders: [] })
/**
 * A plain successful end; cases spread it and change what they are about.
 */
const over: RunSummary = { runId: "r", messageText: "Voici.", askUserQuestion: null, terminal: "done" }

function startRun(orchestrator: Orchestrator) {
  const events: ResponseStreamEvent[] = []
  const run = new ConversationRun(orchestrator, context)
  const ends = () => events.filter(({ type }) => type === "finish").map(({ data }) => data)
  return { run, ends, emit: (event: ResponseStreamEvent) => void events.push(event) }
}

/**
 * With this event first, an error counts as part of the answer; without it, the same kind of error
 * comes back as a refusal.
 */
const taken = { type: "identite_serveur", assistantMessageId: "a" } as const

test.each<[string, Orchestrator, string, string | undefined]>([
  ["an answer", async () => over, "normal", undefined],
  ["a question", async () => ({ ...over, askUserQuestion: "Quel lot ?" }), "paused", undefined],
  [
    "an error during the answer",
    async ({ onEvent }) => {
      onEvent(taken)
      onEvent({ type: "error", message: "Trop long." })
      return over
    },
    "error",
    undefined,
  ],
  [
    "a refusal told by the stream",
    async ({ onEvent }) => {
      onEvent({ type: "error", message: "Envoyez de nouveau." })
      return over
    },
    "error",
    "Envoyez de nouveau.",
  ],
  ["a refused request", () => Promise.reject(new Error("Trop long.")), "error", "Trop long."],
])("%s ends the turn once", async (_, orchestrator, reason, refusal) => {
  const { run, ends, emit } = startRun(orchestrator)
  // send resolves even when the orchestrator rejects: the error's message arrives as the refusal.
  expect((await run.send("t", "Analyse", emit)).refusal).toBe(refusal)
  expect(ends()).toEqual([{ reason }])
})

test("a turn stopped before it is sent asks for nothing", async () => {
  const orchestrator = vi.fn<Orchestrator>(async () => over)
  const { run, ends, emit } = startRun(orchestrator)
  run.stop("t")
  run.stop("*")
  await run.send("t", "Analyse", emit)
  expect(orchestrator).not.toHaveBeenCalled()
  expect(ends()).toEqual([])
})

test("after a question, the next turn goes on from the tools of the one before, once", async () => {
  const orchestrator = vi.fn<Orchestrator>(async ({ onEvent }) => {
    onEvent({ type: "tool_checkpoint", name: "lire", args: { lot: 4 }, result: "lu" })
    return over
  })
  // Serves the first call alone; later calls fall back to the function above, which asks no
  // question.
  orchestrator.mockImplementationOnce(async ({ onEvent }) => {
    onEvent({ type: "tool_checkpoint", name: "lire", args: { lot: 3 }, result: "lu" })
    return { ...over, askUserQuestion: "Quel lot ?" }
  })
  const { run, emit } = startRun(orchestrator)
  for (const turn of ["1", "2", "3"]) await run.send(turn, "Analyse", emit)
  const resumed = orchestrator.mock.calls.map(([{ resumeToolResults }]) => resumeToolResults)
  // Turn 1 ends in a question, so turn 2 receives its checkpoint for lot 3. Turn 2 records lot 4
  // but asks nothing, so turn 3 receives undefined.
  expect(resumed).toEqual([undefined, [{ name: "lire", args: { lot: 3 }, result: "lu" }], undefined])
  // Entry 1 is the answer of the first turn, with its question added after a blank line.
  expect(run.getHistory()[1]!.content).toBe("Voici.\n\nQuel lot ?")
})
