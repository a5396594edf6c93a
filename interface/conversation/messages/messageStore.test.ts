/*
 * Drives the message store through raw events, as the stream would, with a hand-cranked frame in
 * place of the window's. Events go through transformMessage and wait in the store until nextFrame
 * runs the queued callbacks; add and hydrate take effect at once. The tests then check the rows,
 * their object identity and how often subscribers were told.
 */
import { expect, test, vi } from "vitest"
import type { ToolItem } from "../stream/toolItems.ts"
import { createMessageStore } from "./createMessageStore.ts"
import { transformMessage } from "./transformMessage.ts"
import type { UiMessage } from "./uiMessage.ts"

/**
 * Builds a store whose frame callbacks pile up in an array, so that a test decides when a frame
 * happens.
 */
function startStore(stored: UiMessage[] = []) {
  const frames: (() => void)[] = []
  const store = createMessageStore((run) => frames.push(run))
  store.hydrate(stored)
  const told = vi.fn()
  // Subscribing after the first hydrate keeps its notification out of the counts below.
  store.subscribe(told)
  const hear = (type: string, data: unknown, msg_id = "a") =>
    store.merge(transformMessage({ type, data, msg_id, conversation_id: "c" })!)
  // splice(0) empties the queue before running it, so a callback queued meanwhile waits for the
  // following frame.
  const nextFrame = () => frames.splice(0).forEach((run) => run())
  const shown = () => store.get().map(({ type, msg_id, content }) => [type, msg_id, content])
  return { store, told, hear, nextFrame, shown }
}

function text(id: string, content: string, position: "left" | "right" = "left"): UiMessage {
  return { id, msg_id: id, conversation_id: "c", type: "text", position, content: { content } }
}

const tool = (callId: string, status: ToolItem["status"] = "Executing"): ToolItem => ({
  callId,
  name: "Lecture",
  toolName: "lire",
  status,
})

test("a long conversation hears 200 pieces a second as one change a frame, in one row", () => {
  const stored = Array.from({ length: 1_000 }, (_, n) => text(`s${n}`, "déjà dit"))
  const { store, told, hear, nextFrame } = startStore(stored)
  // Sixty frames of three pieces make 180 merges but 60 notifications, since the first piece of a
  // frame alone asks for a callback.
  for (let second = 0; second < 60; second++) {
    for (const piece of "abc") hear("content", { content: piece })
    nextFrame()
  }
  expect(told).toHaveBeenCalledTimes(60)
  const rows = store.get()
  // Compared with ===: the stored rows must still be the very same objects, not equal copies.
  expect(rows.slice(0, 1_000).every((row, n) => row === stored[n])).toBe(true)
  expect(rows.slice(1_000).map(({ content }) => content)).toEqual([{ content: "abc".repeat(60) }])

  // The replacement drops the 180 characters gathered so far and keeps the row's id.
  hear("content", { content: "Fini.", remplace: true })
  nextFrame()
  expect(store.get()[1_000]).toMatchObject({ id: rows[1_000]!.id, content: { content: "Fini." } })
  expect(store.get()[1_000]!.content).not.toHaveProperty("remplace")
})

test("the user's message and what is said of its turn stay apart, and it alone is taken back", () => {
  const { store, hear, nextFrame, shown } = startStore()
  store.add(text("t", "Analyse", "right"))
  // The second text has the same key as the first, so it adds no row.
  store.add(text("t", "Analyse", "right"))
  hear("content", { content: "Quel lot ?" }, "t")
  hear("error", "Coupure", "t")
  // Both errors share the key made of "tips" and "t", so the later one overwrites the earlier.
  hear("error", "Trop long", "t")
  nextFrame()
  // Only text on the right is removed; the agent's text on the left has the same msg_id and stays.
  store.removeUserText("t")
  expect(shown()).toEqual([
    ["text", "t", { content: "Quel lot ?" }],
    ["tips", "t", { content: "Trop long", type: "error" }],
  ])
})

test("known tools change where they stand; the others follow; the same ones again change nothing", () => {
  const { told, hear, nextFrame, store } = startStore()
  hear("tool_group", [tool("1")], "a:tools")
  hear("content", { content: "Je lis." })
  nextFrame()
  // Tool 1 is updated in the first row, before the text. Tool 2 is new and opens a second group
  // behind it.
  const told2 = [tool("1", "Success"), tool("2")]
  hear("tool_group", told2, "a:tools")
  nextFrame()
  const rows = store.get()
  expect(rows.map(({ content }) => content)).toEqual([[told2[0]], { content: "Je lis." }, [told2[1]]])
  // Clones are new objects with equal plain fields, which counts as no change: the list keeps its
  // identity and the count stays at 2.
  hear("tool_group", structuredClone(told2), "a:tools")
  nextFrame()
  expect(store.get()).toBe(rows)
  expect(told).toHaveBeenCalledTimes(2)
})

test("calls of other agents take what comes later, and a plan comes back last", () => {
  const { hear, nextFrame, shown } = startStore()
  hear("acp_tool_call", { update: { toolCallId: "1", title: "Lire" } })
  hear("plan", { sessionId: "s", entries: 1 })
  hear("thinking", { content: "Je ", subject: "Lot" })
  hear("thinking", { content: "lis" })
  hear("thinking", { status: "done", duration: 2 })
  // This `update` has no title, and it replaces the former one whole; hence the title is absent
  // from the expected row.
  hear("acp_tool_call", { update: { toolCallId: "1" }, kind: "read" })
  hear("plan", { sessionId: "s", entries: 2 })
  nextFrame()
  expect(shown()).toEqual([
    ["acp_tool_call", "a", { update: { toolCallId: "1" }, kind: "read" }],
    ["thinking", "a", { content: "Je lis", subject: "Lot", status: "done", duration: 2 }],
    ["plan", "a", { sessionId: "s", entries: 2 }],
  ])
})

test("the stored messages come before what only this page knows, and cut nothing of it", () => {
  const { store, hear, nextFrame, shown } = startStore()
  store.add(text("t", "Analyse", "right"))
  hear("content", { content: "Les relevés montent" })
  hear("tool_group", [tool("1", "Success"), tool("2")], "a:tools")
  hear("error", "Coupure", "t")
  nextFrame()
  // The stored group knows tool 0, which the page never heard of, and an older state of tool 1.
  // The merged group takes the heard state and adds tool 2.
  const group = { ...text("a:tools", ""), type: "tool_group", content: [tool("0"), tool("1")] } as UiMessage
  // For "a", 19 characters were heard against 7 stored, so the heard text wins. The error has no
  // stored counterpart and follows at the end.
  store.hydrate([text("s", "Avant"), text("t", "Analyse", "right"), group, text("a", "Les rel")])
  expect(shown()).toEqual([
    ["text", "s", { content: "Avant" }],
    ["text", "t", { content: "Analyse" }],
    ["tool_group", "a:tools", [tool("0"), tool("1", "Success"), tool("2")]],
    ["text", "a", { content: "Les relevés montent" }],
    ["tips", "t", { content: "Coupure", type: "error" }],
  ])
  // Hydrating moved the answer from position 1 to 3. The next piece finds it only because the
  // index was rebuilt.
  hear("content", { content: " à 15 cm." })
  nextFrame()
  expect(store.get()[3]!.content).toEqual({ content: "Les relevés montent à 15 cm." })
})
