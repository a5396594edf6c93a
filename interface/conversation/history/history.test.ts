// @vitest-environment happy-dom
import { act, renderHook, waitFor } from "@testing-library/react"
import type { TFunction } from "i18next"
import { beforeEach, expect, test } from "vitest"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import type {
  ConversationExtra,
  LocalConversation,
} from "#interface/foundation/conversations/localConversations.ts"
import { newLocalConversation } from "#interface/foundation/conversations/newLocalConversation.ts"
import { setRunning } from "#interface/foundation/conversations/runState.ts"
import { groupHistory } from "./groupHistory.ts"
import { refreshConversationHistory, useConversationHistory } from "./historyStore.ts"
import { needsSortRenumber, sortOrderBetween } from "./sortOrders.ts"
import { recordWorkspaceTime, workspaceDisplayName } from "./workspaces.ts"

const translate = ((key: string) => key) as TFunction

function known(id: string, time: number, extra: Partial<ConversationExtra> = {}): LocalConversation {
  const record = newLocalConversation(id, id, time)
  return { ...record, extra: { ...record.extra, ...extra } }
}

beforeEach(() => localStorage.clear())

test("the newest list wins, and marks follow the runs", async () => {
  const answers: ((list: LocalConversation[]) => void)[] = []
  ipcBridge.database.getUserConversations.provider(() => new Promise((resolve) => answers.push(resolve)))
  const { result } = renderHook(useConversationHistory)
  void refreshConversationHistory()
  await waitFor(() => expect(answers).toHaveLength(2))
  const list = [known("a", 2), known("b", 1), known("équipe", 1, { teamId: "t" })]
  await act(async () => answers[1]!(list))
  await act(async () => answers[0]!([]))
  expect(result.current.conversations.map(({ id }) => id)).toEqual(["a", "b"])

  const marks = () =>
    ["a", "b"].map((id) => [
      result.current.isConversationGenerating(id),
      result.current.hasCompletionUnread(id),
    ])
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
  expect(pinnedConversations.map(({ id }) => id)).toEqual([
    "première",
    "troisième",
    "épinglée après",
    "épinglée avant",
  ])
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

test.each([
  [undefined, undefined, 1_000],
  [undefined, 500, -500],
  [2_000, undefined, 3_000],
  [1_000, 2_000, 1_500],
])("between %s and %s stands %s", (before, after, order) => {
  expect(sortOrderBetween(before, after)).toBe(order)
  const pair = [1_000, 1_000.5].map((sortOrder) => known("a", 1, { sortOrder }))
  expect([needsSortRenumber(pair), needsSortRenumber(pair.slice(1))]).toEqual([true, false])
})

test.each([
  ["/home/u/essai-temp-1735732800000", "Temporary Session (01/01/2025)"],
  ["/tmp/orvel-demo", "conversation.workspace.temporarySpace"],
  ["C:\\Chantier A\\", "Chantier A"],
])("%s is shown as « %s »", (path, name) => {
  expect(workspaceDisplayName(path, translate)).toBe(name)
})
