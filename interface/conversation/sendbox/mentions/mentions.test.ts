/*
 * Checks how names after an at sign are read from a text, and how the list of chosen files follows
 * those names. The second part replays a series of edits through `followMentions`, each step
 * starting from the ownership the step before returned, and compares how many items stay chosen.
 * Merging is checked apart, with bare paths and full records.
 */
import { expect, test } from "vitest"
import { parseMentions } from "./parseMentions.ts"
import {
  followMentions,
  mergeSelectedItems,
  NO_OWNERSHIP,
  type WorkspaceSelectionItem,
} from "./selectedItems.ts"

test.each([
  ["voir @plans/rdc.pdf, puis", ["plans/rdc.pdf"]],
  ["(@a.pdf) [@b.pdf]", ["a.pdf", "b.pdf"]],
  [String.raw`@façade\ nord.png`, ["façade nord.png"]],
  ["camille@orvel.example", []],
  [String.raw`\@a`, []],
  ["@", [""]],
])("%s names %j", (text, names) => {
  const mentions = parseMentions(text)
  expect(mentions.map(({ query }) => query)).toEqual(names)
  // `end` lies just past the name, so a lone "@" gives 0 and 1. With no mention at all, `every`
  // holds by itself.
  expect(mentions.every(({ start, end }) => text[start] === "@" && !/\s/.test(text[end - 1]!))).toBe(true)
})

const plan = { path: "/site/plans/a.pdf", name: "a.pdf", isFile: true, relativePath: "plans/a.pdf" }

/** Follows a text and a choice as they change, and answers what is left chosen after each step. */
function follow(steps: [chosen: WorkspaceSelectionItem[] | "same", names: string[]][]) {
  let ownership = NO_OWNERSHIP
  let chosen: WorkspaceSelectionItem[] = []
  return steps.map(([next, names]) => {
    ;({ ownership, chosen } = followMentions(ownership, next === "same" ? chosen : next, new Set(names)))
    return chosen.length
  })
}

test("a file chosen first stays when its name leaves the text", () => {
  expect(
    follow([
      [[plan], []],
      ["same", ["plans/a.pdf"]],
      ["same", []],
    ]),
  ).toEqual([1, 1, 1])
})

// The last step offers the file again without its name: its path is in `everByMention` by then, so
// it is not taken for the user's own choice.
test("a file that came with its name leaves with it", () => {
  expect(
    follow([
      [[], ["plans/a.pdf"]],
      [[plan], ["plans/a.pdf"]],
      ["same", []],
      [[plan], []],
    ]),
  ).toEqual([0, 1, 0, 0])
})

test("what is known of a file takes the place of its path alone", () => {
  expect(mergeSelectedItems([plan.path, "/b"], [plan, "/b", "/c"])).toEqual([plan, "/b", "/c"])
  expect(mergeSelectedItems([plan], [plan.path])).toEqual([plan])
})
