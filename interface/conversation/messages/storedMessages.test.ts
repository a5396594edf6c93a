/*
 * Checks how a stored answer turns into rows, and how tags and suggestion blocks are cut from its
 * text. One sample answer is varied by mode and abortion to see what becomes of a call without a
 * result and of an unfinished plan step.
 */
import { expect, test } from "vitest"
import type { StoredMessage } from "#common/conversation/storedConversation.ts"
import { stripReasoningTags, stripSkillSuggestions } from "./answerText.ts"
import { storedMessageToChat } from "./storedMessages.ts"

/**
 * The journal entry has no result, which leaves the call open, and the second warning is blank
 * once trimmed.
 */
const answer: StoredMessage = {
  id: "a",
  role: "assistant",
  contentText: "Voici.",
  mode: "normal",
  aborted: false,
  createdAt: "2026-03-07T10:00:00.000Z",
  contentJson: {
    checkpoint: { runId: "a" },
    toolJournal: [{ name: "lire", titre: "Lecture", callId: "1" }],
    planTravail: [{ content: "Comparer", status: "in_progress" }],
    avertissements: [
      { level: "warning", message: " Coupé " },
      { level: "error", message: " " },
    ],
  },
}

test.each<[Partial<StoredMessage>, string, string]>([
  [{}, "Unavailable", "in_progress"],
  [{ mode: "streaming" }, "Executing", "in_progress"],
  [{ mode: "aborted", aborted: true }, "Canceled", "cancelled"],
])("an answer kept as %j leaves its open call %s", (changes, callStatus, planStatus) => {
  const rows = storedMessageToChat({ ...answer, ...changes }, "c")
  // The blank warning makes no row, so a single notice with number 0 is left.
  expect(rows.map(({ id, position }) => [id, position])).toEqual([
    ["a:tools", "left"],
    ["a", "left"],
    ["a:notice:0", "center"],
  ])
  expect(rows[0]!.content).toMatchObject([
    { callId: "a:tool:1", status: callStatus },
    { callId: "a:tool:todo", resultDisplay: { todos: [{ status: planStatus }] } },
  ])
})

// In the second case the opening tag is missing: everything up to the closing tag goes, and four
// line breaks shrink to two. Text without tags comes back as it was.
test.each([
  ["<think>a</think>Voici.", "Voici."],
  ["suite</ thinking >Voici.\n\n\n\nFin.", "Voici.\n\nFin."],
  ["1 < 2", "1 < 2"],
])("of %j the user reads %j", (text, read) => {
  expect(stripReasoningTags(text)).toBe(read)
})

// Cutting the block leaves two line breaks on either side, four in a row, which collapse to two.
test("suggested skills are cut out", () => {
  expect(stripSkillSuggestions("Voici.\n\n[SKILL_SUGGEST]\n{}\n[/SKILL_SUGGEST]\n\nFin.")).toBe(
    "Voici.\n\nFin.",
  )
})
