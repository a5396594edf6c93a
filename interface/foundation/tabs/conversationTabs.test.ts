/*
 * Checks the tab functions on plain values, without React or storage. Tabs are written as
 * one-letter ids, so that each row reads as a state before, an operation and the state expected
 * after it.
 */
import { expect, test } from "vitest"
import type { LocalConversation } from "../conversations/localConversations.ts"
import {
  closeOtherTabs,
  closeTab,
  closeTabsToLeft,
  closeTabsToRight,
  openTab,
  type ConversationTabs,
} from "./conversationTabs.ts"

/**
 * Each letter becomes one tab: tabs("abc", "a") has three, the first active, and an empty text has
 * none.
 */
function tabs(ids: string, activeTabId: string | null): ConversationTabs {
  return { openTabs: [...ids].map((id) => ({ id, name: id, workspace: "/w", type: "orvel" })), activeTabId }
}

// The operations run while the table is built, so one that throws stops the whole file from
// loading rather than failing its own row.
test.each([
  ["close the active one", closeTab(tabs("abc", "a"), "a"), tabs("bc", "c")],
  ["close another", closeTab(tabs("abc", "a"), "b"), tabs("ac", "a")],
  ["close the last one", closeTab(tabs("a", "a"), "a"), tabs("", null)],
  ["left of the first", closeTabsToLeft(tabs("abc", "b"), "a"), tabs("abc", "b")],
  ["left, the active one with them", closeTabsToLeft(tabs("abc", "a"), "c"), tabs("c", "c")],
  ["right, the active one stays", closeTabsToRight(tabs("abc", "a"), "b"), tabs("ab", "a")],
  ["others of an absent one", closeOtherTabs(tabs("abc", "a"), "x"), tabs("abc", "a")],
  ["others", closeOtherTabs(tabs("abc", "a"), "b"), tabs("b", "b")],
])("%s", (_, after, expected) => {
  expect(after).toEqual(expected)
})

test("only conversations about a folder of the user's have tabs", () => {
  const conversation = (id: string, customWorkspace: boolean) =>
    ({ id, name: id, type: "orvel", extra: { workspace: "/w", customWorkspace } }) as LocalConversation
  expect(openTab(tabs("a", "a"), conversation("b", true))).toEqual(tabs("ab", "b"))
  expect(openTab(tabs("ab", "a"), conversation("b", true))).toEqual(tabs("ab", "b"))
  // The two tabs go, and "c" is active although it has no tab.
  expect(openTab(tabs("ab", "a"), conversation("c", false))).toEqual(tabs("", "c"))
})
