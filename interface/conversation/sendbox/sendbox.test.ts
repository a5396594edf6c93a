/*
 * Checks the functions around the message box by calling them directly, without rendering
 * anything. They cover past inputs and the arrows that browse them, the command being typed, the
 * message as it is sent and the conversation written out as text. Two tables check the wording of
 * a duration and the place of a panel.
 */
import { expect, test } from "vitest"
import type { UiMessage } from "../messages/uiMessage.ts"
import { conversationTranscript } from "./commands/conversationTranscript.ts"
import { slashQueryOf } from "./commands/useSlashCommands.ts"
import { composeMessage } from "./composeMessage.ts"
import { panelLeft } from "./ExecutionModePicker.tsx"
import { browseHistory, pastInputs, type HistoryPlace } from "./history/browseHistory.ts"
import { elapsedTime } from "./ProcessingBar.tsx"

function said(content: string, position: "left" | "right" = "right"): UiMessage {
  return { id: content, msg_id: content, conversation_id: "c", type: "text", position, content: { content } }
}

test("earlier messages come back once each, without the paths of their files", () => {
  // The repeated "a" counts once, the marker and the path after it are cut off, and the reply on
  // the left and the blank message are left out.
  const list = [
    said("a"),
    said("b\n\n[[ORVEL_FILES]]\n/plan.pdf"),
    said("réponse", "left"),
    said("a"),
    said(" "),
  ]
  expect(pastInputs(list)).toEqual(["a", "b"])
})

test("the arrows go through earlier messages and give back what was begun", () => {
  const inputs = ["hier", "avant-hier"]
  let text = "en cours"
  let place: HistoryPlace | undefined
  // Plays the part of the box: it keeps the text and place answered, and an answer without a place
  // ends the browsing. A key that is not handled gives undefined.
  const press = (key: string, isOnFirstLine = true) => {
    const shown = browseHistory(key, place, { inputs, text, isOnFirstLine })
    if (shown) ({ text, place = undefined } = shown)
    return shown && text
  }
  expect([press("ArrowUp", false), press("ArrowDown"), press("Escape")]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
  // The third press up stays on the oldest entry; the second press down passes the newest and
  // restores the draft.
  expect(["ArrowUp", "ArrowUp", "ArrowUp", "ArrowDown", "ArrowDown"].map((key) => press(key))).toEqual([
    "hier",
    "avant-hier",
    "avant-hier",
    "hier",
    "en cours",
  ])
  press("ArrowUp")
  expect([press("Escape"), press("Escape")]).toEqual(["en cours", undefined])
})

test.each([
  ["/", ""],
  ["/EX", "EX"],
  ["/export ", undefined],
  [" /export", undefined],
  ["/a\n", undefined],
])("the text %j asks for the commands beginning with %j", (text, query) => {
  expect(slashQueryOf(text)).toBe(query)
})

test("a message carries the passage it answers and the pieces picked in a page", () => {
  const message = composeMessage("c", "a\nb", [{ tag: "div", html: "<div></div>" }])
  expect(message.split("\n")).toEqual([
    "> a",
    "> b",
    "",
    "c",
    "",
    "---",
    "DOM Snippet (div):",
    "```html",
    "<div></div>",
    "```",
  ])
  expect(composeMessage("c", undefined, [])).toBe("c")
})

test("an exported conversation reads as a dialogue", () => {
  // Answers the last part of each key, so the expected lines hold key names instead of translated
  // words.
  const t = ((key: string) => key.split(".").at(-1)) as never
  const record = { id: "1", name: "Toiture", type: "orvel" }
  const now = new Date("2026-03-02T08:00:00Z")
  const transcript = (list: UiMessage[]) => conversationTranscript(record, list, t, now).split("\n").slice(2)
  expect(transcript([said("Où ?\n\n[[ORVEL_FILES]]\n/plan.pdf"), said("Là.", "left")])).toEqual([
    "exportedAtLabel: 2026-03-02T08:00:00.000Z",
    "typeLabel: orvel",
    "",
    "userLabel:",
    "Où ?",
    "/plan.pdf",
    "",
    "assistantLabel:",
    "Là.",
  ])
  expect(transcript([]).at(-1)).toBe("noMessages")
})

test.each([
  [59, "59s"],
  [60, "1min 0s"],
  [125, "2min 5s"],
])("%i seconds read %s", (seconds, text) => {
  expect(elapsedTime(seconds, { minute: "min", second: "s" })).toBe(text)
})

// At 1200 the panel is moved to 1028, which leaves 252 px up to the window's right edge. In 260 px
// the same room would put it at 8, yet 12 is expected: the left margin wins.
test.each([
  [400, 1280, 400],
  [1200, 1280, 1028],
  [100, 260, 12],
])("a panel opened at %i px in a window of %i px stays inside it", (left, width, expected) => {
  expect(panelLeft(left, width)).toBe(expected)
})
