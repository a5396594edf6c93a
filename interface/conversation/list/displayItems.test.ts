/*
 * Checks how messages become the rows of the list, with short builders that name each message by
 * its id and role. One list of two turns serves all the expectations.
 */
import { expect, test } from "vitest"
import type { UiMessage } from "../messages/uiMessage.ts"
import { currentRunSummaryId, displayItemsOf, sourceIdsOf } from "./displayItems.ts"

function message(id: string, more: Partial<UiMessage>): UiMessage {
  return {
    id,
    msg_id: id,
    conversation_id: "c",
    type: "text",
    content: { content: id },
    ...more,
  } as UiMessage
}
const asked = (id: string, createdAt = 1) => message(id, { position: "right", createdAt })
const said = (id: string, more = {}) => message(id, { position: "left", ...more })
const tools = (id: string) => message(id, { type: "tool_group", content: [] })

test("each turn has one work card, where its first tool stands", () => {
  const list = [
    asked("q1"),
    said("a1"),
    tools("t1"),
    said("caché", { hidden: true }),
    tools("t2"),
    said("a2"),
    tools("t3"),
    asked("q2", 7),
    tools("t4"),
  ]
  const items = displayItemsOf(list)
  // `a2` stands between two tools without opening a second card: `t3` still joins the one placed
  // at `t1`. Only `q2` starts another, and the hidden message leaves no row.
  expect(items.map((item) => sourceIdsOf(item).join(" "))).toEqual(["q1", "a1", "t1 t2 t3", "a2", "q2", "t4"])
  expect(items.at(-1)).toMatchObject({ type: "tool_summary", askedAt: 7 })
  expect(currentRunSummaryId(items)).toBe("tool-summary-t4")
  // A new question without tools has no card yet.
  expect(currentRunSummaryId(displayItemsOf([...list, asked("q3")]))).toBeUndefined()
})
