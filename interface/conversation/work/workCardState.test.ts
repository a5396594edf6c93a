/*
 * Checks the path from raw tool messages to the texts of the work card, without rendering
 * anything. A table of turns runs workCardState on a common set of facts, each row changing only
 * what matters to it. The other tests cover the reading of messages, the merging and hiding of
 * steps, the conversion of ACP calls and the two time formats.
 */
import { expect, test } from "vitest"
import type { ToolItem, WorkItem } from "../stream/toolItems.ts"
import { formatChrono, formatRunDuration } from "./durations.ts"
import { collapseRepeatedSteps, visibleSteps } from "./toolStep.ts"
import { toolStepOfAcpCall } from "./toolStepOfAcpCall.ts"
import { workCardContentOf } from "./workCardContent.ts"
import { workCardState, type WorkCardFacts } from "./workCardState.ts"

/**
 * Written out again because the module does not export its sentences: a change of wording has to
 * be made in both places.
 */
const NOT_DEPOSITED = "Le document n’a pas été déposé dans votre dossier."
const STOPPED = "Le travail s’est arrêté avant la fin. Ce qui a déjà été produit est conservé."

const plan = (...statuses: WorkItem["status"][]): WorkItem[] =>
  statuses.map((status, index) => ({ description: `Étape ${index + 1}`, status }))

/**
 * A fresh callId each time keeps the calls distinct; tests that check keys pass their own.
 */
const tool = (more: Partial<ToolItem>): ToolItem => ({
  callId: crypto.randomUUID(),
  name: "Lecture",
  toolName: "read",
  status: "Success",
  ...more,
})
const contentOf = (...items: ToolItem[]) =>
  workCardContentOf([{ id: "t", msg_id: "t", conversation_id: "c", type: "tool_group", content: items }])
/**
 * Two successful operations with different subjects. None is processing, so the case without a
 * plan gets the general title instead of an operation's name.
 */
const { operations } = contentOf(tool({ description: "a" }), tool({ description: "b" }))

/**
 * The base is a finished turn with no plan and nothing to save. With debut at 0, the 75,000 ms of
 * maintenant give the chrono "1:15".
 */
const facts: WorkCardFacts = {
  operations,
  vivant: false,
  livraison: "fini",
  maintenant: 75_000,
  depotManque: false,
}

test.each<[string, Partial<WorkCardFacts>, object]>([
  [
    "works at a step of its plan",
    { vivant: true, plan: plan("completed", "completed", "in_progress", "pending"), debut: 0 },
    {
      etat: "en-cours",
      titre: "Étape 3",
      chrono: "1:15",
      indexCourant: 2,
      progression: { faites: 2, total: 4 },
    },
  ],
  ["works without a plan", { vivant: true }, { titre: "Orvel travaille", explications: [] }],
  [
    "stopped before the end of its plan",
    { plan: plan("completed", "pending"), debut: 0, fin: 90_000, depotManque: true },
    {
      etat: "interrompu",
      resume: "en 2 min · 2 étapes · 2 opérations",
      explications: [STOPPED, NOT_DEPOSITED],
    },
  ],
  ["failed", { incident: "Panne." }, { titre: "Travail interrompu", explications: ["Panne."] }],
  [
    "is saving its document",
    { livraison: "en-cours", depotManque: true },
    { etat: "enregistrement", titre: "Enregistrement du document…", explications: [] },
  ],
  [
    "could not save its document",
    { livraison: "echec", depotManque: true },
    { etat: "termine", explications: [NOT_DEPOSITED] },
  ],
  ["produced nothing to save", { livraison: "echec" }, { etat: "termine", explications: [] }],
  ["did nothing", { operations: [] }, { titre: "Travail terminé", resume: undefined }],
])("the card of a turn that %s", (_, changes, state) => {
  // Only the keys named in a row are compared, so a row stays valid when the state gains other
  // fields.
  expect(workCardState({ ...facts, ...changes })).toMatchObject(state)
})

test("the plan and the declaration of the work are no operations", () => {
  const todos = plan("completed")
  const content = contentOf(
    tool({ toolName: "manage_tasks", resultDisplay: { todos: plan("pending") } }),
    tool({ toolName: "declarer_mission" }),
    tool({ toolName: "publier_livrable", resultDisplay: { todos } }),
    tool({ toolName: "manage_tasks", resultDisplay: { todos } }),
  )
  expect(content).toMatchObject({ plan: todos, aPublie: true, operations: [{ output: "[✓] Étape 1" }] })
})

// Calls 1 and 2 share a name and an empty subject, so they merge: the line keeps the key of the
// first and stays at work although the second has succeeded. Call 3 has another subject and starts
// a new line.
test("the same operation in a row is one line, at work while one of them is", () => {
  const steps = contentOf(
    tool({ callId: "1", status: "Executing" }),
    tool({ callId: "2" }),
    tool({ callId: "3", description: "autre" }),
  ).operations
  expect(collapseRepeatedSteps(steps)).toMatchObject([
    { key: "1", repetitions: 2, status: "processing" },
    { key: "3", repetitions: 1, status: "success" },
  ])
  // With 11 steps and 8 shown, 3 are hidden; asking for the whole list hides none.
  const eleven = Array.from({ length: 11 }, () => steps[0]!)
  expect(visibleSteps(eleven, false)).toMatchObject({ masquees: 3, visibles: { length: 8 } })
  expect(visibleSteps(eleven, true)).toMatchObject({ masquees: 0, visibles: { length: 11 } })
})

test("an operation of another family's agent tells its subject and its result", () => {
  const update = {
    toolCallId: "x",
    title: "Recherche",
    kind: "search",
    status: "failed",
    rawInput: { pattern: "relevé", path: "lots" },
    content: [
      { type: "content", content: { text: "3 passages" } },
      { type: "diff", path: "note.md" },
    ],
  }
  const call = {
    id: "x",
    msg_id: "x",
    conversation_id: "c",
    type: "acp_tool_call",
    content: { update },
  } as const
  expect(toolStepOfAcpCall(call)).toMatchObject({
    desc: '"relevé" in lots',
    status: "error",
    output: "3 passages\n[diff] note.md",
  })
  // Content without an update gives no step at all, which lets the caller skip the message.
  expect(toolStepOfAcpCall({ ...call, content: {} })).toBeUndefined()
})

// The second row shows the two formats parting: 90 s is 1.5 minutes, rounded to "2 min", while the
// chrono keeps "1:30". In the third, 3,723 s make 62 minutes, hence "1 h 02".
test.each([
  [59_400, "59 s", "0:59"],
  [90_000, "2 min", "1:30"],
  [3_723_000, "1 h 02", "1:02:03"],
  [5_400_000, "1 h 30", "1:30:00"],
  [-5, "0 s", "0:00"],
])("%i ms last %s and show as %s", (ms, duration, chrono) => {
  expect([formatRunDuration(ms), formatChrono(ms)]).toEqual([duration, chrono])
})
