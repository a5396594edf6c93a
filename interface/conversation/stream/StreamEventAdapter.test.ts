/*
 * Feeds an adapter short runs of events and checks what it emits. `startTurn` gathers the emitted
 * events in order, and its `tools` reads the last tool group, which is enough because a group
 * carries the turn's whole list. The cases cover how results find their calls, how a turn ends,
 * what rows are named after and what reaches the status line.
 */
import { expect, test } from "vitest"
import type { ResponseStreamEvent } from "#interface/foundation/bridge/channelRecords.ts"
import type { AnalysisStreamEvent } from "./analysisEvents.ts"
import { StreamEventAdapter } from "./StreamEventAdapter.ts"
import type { ToolItem } from "./toolItems.ts"

function startTurn(...events: AnalysisStreamEvent[]) {
  const emitted: ResponseStreamEvent[] = []
  const adapter = new StreamEventAdapter("c", "t", (event) => emitted.push(event))
  for (const event of events) adapter.handle(event)
  const tools = () => (emitted.findLast(({ type }) => type === "tool_group")?.data ?? []) as ToolItem[]
  return { adapter, emitted, tools }
}

const identity = { type: "identite_serveur", assistantMessageId: "a" } as const
const call = { type: "tool_call", name: "lire", titre: "Lecture" } as const
const ask = { type: "ask_user", question: "Quel lot ?", payload: { questions: [] } } as const

test("a result without its call's id ends the last call of that tool", () => {
  // The calls get their keys from the running count, 1 and 2. The result gives only the tool's
  // name, and the search runs from the end, so the second call is closed and the first stays open.
  const { tools, adapter } = startTurn(identity, call, call, {
    type: "tool_result",
    name: "lire",
    summary: "lu",
  })
  expect(tools()).toMatchObject([
    { callId: "a:tool:sans-id-1", status: "Executing" },
    { callId: "a:tool:sans-id-2", status: "Success" },
  ])
  // The call is no longer "Executing", so a late detail is dropped.
  adapter.handle({ type: "tool_progress", callId: "sans-id-2", detail: "trop tard" })
  expect(tools()[1]).toMatchObject({ description: undefined })
})

test.each([
  {
    how: "the user",
    end: (adapter: StreamEventAdapter) => adapter.cancel(),
    tools: ["Canceled", "Canceled"],
  },
  {
    how: "the agent",
    // No result came for the call, hence "Unavailable", whereas the question still waiting counts
    // as a success.
    end: (adapter: StreamEventAdapter) => adapter.handle({ type: "done", mode: "paused" }),
    tools: ["Unavailable", "Success"],
  },
])("$how ends a turn once, with nothing left open", ({ end, tools: statuses }) => {
  const { adapter, emitted, tools } = startTurn(identity, call, ask)
  end(adapter)
  // The turn is already over, so these three further endings emit nothing.
  adapter.handle({ type: "done", mode: "normal" })
  adapter.cancel()
  adapter.finishIfNeeded("error")
  expect(tools().map(({ status }) => status)).toEqual(statuses)
  expect(emitted.filter(({ type }) => type === "finish")).toHaveLength(1)
})

// The first token needs a row before the identity is known and fixes the name to the turn's "t".
// The identity "a" is then ignored, and the second token joins the same row.
test("an identity that comes late does not cut the answer in two", () => {
  const { emitted } = startTurn({ type: "token", text: "Les " }, call, identity, {
    type: "token",
    text: "relevés",
  })
  expect(emitted.map(({ msg_id }) => msg_id)).toEqual(["t", "t:tools", "t"])
})

test("a second plan takes the place of the first", () => {
  const plan = (content: string): AnalysisStreamEvent => ({
    type: "todo_update",
    todos: [{ content, status: "fait" }],
  })
  // Both plans are stored under one key, and setting an existing key of a `Map` keeps its
  // position, so the new plan still stands before the call made in between.
  const { tools } = startTurn(identity, plan("Lire"), call, plan("Comparer"))
  expect(tools().map(({ callId, resultDisplay }) => [callId, resultDisplay])).toEqual([
    ["a:tool:todo", { todos: [{ description: "Comparer", status: "pending" }] }],
    ["a:tool:sans-id-1", undefined],
  ])
})

test("the line of the status follows the phases, the analyses in parallel and the narration", () => {
  // Matches the line sent between two passes, so neither the message nor the token that carries it
  // adds anything to the expected list.
  const filler = "Pass 2 complétée (4 documents). Continuation de l'analyse..."
  const { emitted } = startTurn(
    { type: "step", step: "thinking", status: "start" },
    { type: "step", step: "context" },
    { type: "step", step: "autre" },
    { type: "sub_agent_start", taskId: "a" },
    { type: "sub_agent_start", taskId: "b" },
    { type: "sub_agent_done", taskId: "a" },
    { type: "narration", text: "Let me check the items.\nJe vérifie les montants du lot 2." },
    { type: "notice", scope: "progress", message: "Encore un instant" },
    { type: "message", text: filler },
    { type: "token", text: filler },
  )
  // Values are listed in the order of their keys, subject then description; `start` carries an
  // empty object. The French sentence is chosen because sentences are tried from the last one
  // back.
  expect(emitted.map(({ type, data }) => [type, ...Object.values(data as object)])).toEqual([
    ["start"],
    ["thought", "Lecture du dossier", ""],
    ["thought", "Analyse en cours", ""],
    ["thought", "Analyses parallèles — 1 en cours", ""],
    ["thought", "Analyses parallèles — 2 en cours", ""],
    ["thought", "Analyses parallèles — 1 sur 2 terminée", ""],
    ["thought", "Analyse en cours", "Je vérifie les montants du lot 2."],
    ["thought", "Encore un instant", ""],
  ])
})
