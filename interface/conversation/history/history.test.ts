// @vitest-environment happy-dom
import { act, renderHook, waitFor } from "@testing-library/react"
import type { TFunction } from "i18next"
import { beforeEach, expect, test, vi } from "vitest"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import {
  localConversations,
  saveLocalConversations,
  type ConversationExtra,
  type LocalConversation,
} from "#interface/foundation/conversations/localConversations.ts"
import { newLocalConversation } from "#interface/foundation/conversations/newLocalConversation.ts"
import { setRunning } from "#interface/foundation/conversations/runState.ts"
import { groupHistory } from "./groupHistory.ts"
import { refreshConversationHistory, useConversationHistory } from "./historyStore.ts"
import { learnBackendConversations } from "./learnBackendConversations.ts"
import { readRecentKeywords, rememberKeyword } from "./search/recentKeywords.ts"
import { searchSnippet } from "./search/searchSnippet.ts"
import { ordersAfterDrop } from "./sortOrders.ts"
import { recordWorkspaceTime, workspaceDisplayName } from "./workspaces.ts"

/**
 * Gives back the key itself, so the expectations below name translation keys instead of texts.
 */
const translate = ((key: string) => key) as TFunction

/**
 * The id also serves as the name, and the given extra fields replace the defaults one by one.
 */
function known(id: string, time: number, extra: Partial<ConversationExtra> = {}): LocalConversation {
  const record = newLocalConversation(id, id, time)
  return { ...record, extra: { ...record.extra, ...extra } }
}

// This does not reset the variables of historyStore: its list, its marks and isTracking live as
// long as the module, so another test that renders the hook would find the tracking already
// started.
beforeEach(() => localStorage.clear())

test("the newest list wins, and marks follow the runs", async () => {
  // Each reading leaves its resolver here, so the test decides in which order the answers arrive.
  const answers: ((list: LocalConversation[]) => void)[] = []
  ipcBridge.database.getUserConversations.provider(() => new Promise((resolve) => answers.push(resolve)))
  const { result } = renderHook(useConversationHistory)
  void refreshConversationHistory()
  // The first reading comes from the hook's effect, the second from the explicit call above.
  await waitFor(() => expect(answers).toHaveLength(2))
  const list = [known("a", 2), known("b", 1), known("équipe", 1, { teamId: "t" })]
  await act(async () => answers[1]!(list))
  // The older reading ends last, with an empty list, and must not replace the newer one. The team
  // conversation is missing from the result because the store filters it out.
  await act(async () => answers[0]!([]))
  expect(result.current.conversations.map(({ id }) => id)).toEqual(["a", "b"])

  const marks = () =>
    ["a", "b"].map((id) => [
      result.current.isConversationGenerating(id),
      result.current.hasCompletionUnread(id),
    ])
  // With "a" on screen, only the end of "b" leaves an unread mark.
  result.current.setActiveConversation("a")
  act(() => ["a", "b"].forEach((id) => setRunning(id, true)))
  expect(marks()).toEqual([
    [true, false],
    [true, false],
  ])
  act(() => ["a", "b"].forEach((id) => setRunning(id, false)))
  expect(marks()).toEqual([
    [false, false],
    [false, true],
  ])
  act(() => result.current.clearCompletionUnread("b"))
  expect(marks()[1]).toEqual([false, false])
})

test("pinned conversations stand in the user's order, the others by their last use", () => {
  // The folder's conversations date from 2 and 1, so only this recorded time can lift it above
  // "seule", which has 5.
  recordWorkspaceTime("/plans")
  const { pinnedConversations, timelineSections } = groupHistory(
    [
      known("épinglée avant", 9, { pinned: true, pinnedAt: 1 }),
      known("épinglée après", 1, { pinned: true, pinnedAt: 2, cronJobId: "t" }),
      known("troisième", 1, { pinned: true, sortOrder: 3_000 }),
      known("première", 1, { pinned: true, sortOrder: 1_000 }),
      known("tâche", 9, { cronJobId: "t" }),
      known("seule", 5),
      known("plans 1", 1, { workspace: "/plans", customWorkspace: true }),
      known("plans 2", 2, { workspace: "/plans", customWorkspace: true }),
    ],
    translate,
  )
  // The orders 1000 and 3000 come first, then the two without an order by pinnedAt, 2 before 1.
  // Their times of last use, 9 and 1, play no part, and a cronJobId does not keep a pinned one
  // out.
  expect(pinnedConversations.map(({ id }) => id)).toEqual([
    "première",
    "troisième",
    "épinglée après",
    "épinglée avant",
  ])
  // toMatchObject still compares the length of arrays, so this also proves that "tâche", unpinned
  // and with a cronJobId, is absent.
  expect(timelineSections).toMatchObject([
    {
      items: [
        { workspaceGroup: { displayName: "plans", conversations: [{ id: "plans 2" }, { id: "plans 1" }] } },
        { conversation: { id: "seule" } },
      ],
    },
  ])
  expect(groupHistory([], translate).timelineSections).toEqual([])
})

// Positions 0, 1 and 2 are the ids a, b and c, and writes holds just the orders that must be
// saved. Between 1000 and 2000 there is room for 1500, so one write is enough; between 1000 and
// 1001 there is none, so c takes 2000 and b moves on to 3000, while a keeps its 1000 and is not
// written.
test.each([
  { stored: [1_000, 2_000, 3_000], from: 2, to: 0, writes: { c: 0 } },
  { stored: [1_000, 2_000, 3_000], from: 2, to: 1, writes: { c: 1_500 } },
  { stored: [1_000, 2_000, 3_000], from: 0, to: 2, writes: { a: 4_000 } },
  { stored: [1_000, 1_001, 3_000], from: 2, to: 1, writes: { c: 2_000, b: 3_000 } },
  { stored: [undefined, undefined], from: 1, to: 0, writes: { b: 0, a: 1_000 } },
  // The one without an order would come back to the end of the list.
  { stored: [5_000, undefined, undefined], from: 2, to: 1, writes: { a: 1_000, c: 2_000, b: 3_000 } },
])("of $stored, the one at $from is dropped at $to", ({ stored, from, to, writes }) => {
  // An undefined order stands for a pinned conversation that the user never placed.
  const pinned = stored.map((sortOrder, position) => known("abc"[position]!, 1, { sortOrder }))
  const orders = ordersAfterDrop(pinned, from, to)
  expect(Object.fromEntries(orders.map(({ id, sortOrder }) => [id, sortOrder]))).toEqual(writes)
})

test("conversations that only the backend knows join the list, but not those deleted meanwhile", async () => {
  saveLocalConversations({ a: known("a", 1), b: known("b", 1) })
  // The deletion of "b" happens inside the request, between the two looks that
  // learnBackendConversations takes at the local list.
  vi.stubGlobal("fetch", async () => {
    saveLocalConversations({ a: known("a", 1) })
    const titles = { a: "Autre titre", b: "Supprimée", c: "Retrouvée" }
    const times = { createdAt: "2026-03-02T08:00:00Z", updatedAt: "2026-03-04T08:00:00Z" }
    return Response.json(
      Object.entries(titles).map(([id, title]) => ({ id, title, projectId: "p", ...times })),
    )
  })
  await learnBackendConversations()
  // "a" keeps its local name although the backend has another title, "b" stays deleted, and only
  // "c" is learned, with its project.
  const names = Object.values(localConversations()).map(({ name, extra }) => [name, extra.orvelProjectId])
  expect(names).toEqual([
    ["a", undefined],
    ["Retrouvée", "p"],
  ])
})

/**
 * The keyword begins at 200: 99 letters, a space, 99 letters and a space stand before it. The
 * whole text has 300 characters.
 */
const LONG = `${"a".repeat(99)} ${"b".repeat(99)} dalle ${"c".repeat(94)}`

// Without a match the first 110 characters are shown. With one, the snippet begins 34 characters
// before it: 200 - 34 = 166 in the long text, and 51 - 34 = 17 in the last case, which leaves 33
// of the 50 letters. Case and accents do not matter to the match.
test.each([
  { text: " La \n dalle  haute ", keyword: "", snippet: "La dalle haute" },
  { text: "x".repeat(120), keyword: "dalle", snippet: `${"x".repeat(110)}...` },
  { text: LONG, keyword: "DALLE", snippet: `...${LONG.slice(166, 263)}...` },
  { text: `${"a".repeat(50)} étanchéité`, keyword: "etanch", snippet: `...${"a".repeat(33)} étanchéité` },
])("« $keyword » is shown as $snippet", ({ text, keyword, snippet }) => {
  expect(searchSnippet(text, keyword)).toBe(snippet)
})

test("the last eight keywords are offered again, each once", () => {
  // Nine different letters push out "a", the oldest; the second "b" then moves to the front
  // instead of appearing twice.
  for (const keyword of "abcdefghib") rememberKeyword(keyword)
  expect(readRecentKeywords().join("")).toBe("bihgfedc")
})

// The digits at the end of the first path are milliseconds that fall at noon UTC, so the date
// shown is the same in nearly every time zone. The last path checks backslashes, with one at the
// end.
test.each([
  ["/home/u/essai-temp-1735732800000", "Temporary Session (01/01/2025)"],
  ["/tmp/orvel-demo", "conversation.workspace.temporarySpace"],
  ["C:\\Chantier A\\", "Chantier A"],
])("%s is shown as « %s »", (path, name) => {
  expect(workspaceDisplayName(path, translate)).toBe(name)
})
