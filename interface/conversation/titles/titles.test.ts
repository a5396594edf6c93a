/*
 * Checks the two ways a conversation gets its title: from the user's first words, and from the
 * backend after a run. Both work on conversations saved in a storage held in memory, and each case
 * saves its own record `c` before it starts.
 */
import { expect, test, vi } from "vitest"
import { conversation, ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import {
  localConversations,
  saveLocalConversations,
} from "#interface/foundation/conversations/localConversations.ts"
import { newLocalConversation } from "#interface/foundation/conversations/newLocalConversation.ts"
import { memoryStorage } from "../testing/memoryStorage.ts"
import { syncTitleFromHistory } from "./autoTitle.ts"
import { takeServerTitle } from "./takeServerTitle.ts"

vi.stubGlobal("window", { localStorage: memoryStorage() })
// The bridge answers from the local list, so it sees the name that the case has just saved.
conversation.get.provider(({ id }) => localConversations()[id]!)

const said = (content: string, position = "right") => ({ type: "text", position, content: { content } })

// In the second case « Bonjour » stands on the left, so it is not the user's, and « - 1. » gives
// no title; the third message does. With no messages, the text being sent is used, without its
// heading number and its files.
test.each([
  { name: "Nouvelle discussion", messages: [], title: "Analyse du DCE" },
  {
    name: "Nouvelle discussion",
    messages: [said("Bonjour", "left"), said("- 1."), said("Visa du plan")],
    title: "Visa du plan",
  },
  { name: "Nouvelle conversation", messages: [], title: "Nouvelle conversation" },
  { name: "Nouvelle discussion", renamed: "Mes réserves", messages: [], title: "Mes réserves" },
])(
  "« $name », renamed $renamed meanwhile, becomes « $title »",
  async ({ name, renamed, messages, title }) => {
    saveLocalConversations({ c: newLocalConversation("c", name, 1) })
    ipcBridge.database.getConversationMessages.provider(() => {
      // The new name arrives while the messages are being read, after the first check of the name,
      // so the second check must keep it.
      if (renamed) saveLocalConversations({ c: newLocalConversation("c", renamed, 1) })
      return messages
    })
    await syncTitleFromHistory("c", "## 1. Analyse du DCE\n\n[[ORVEL_FILES]]\n/dce.pdf")
    expect(localConversations().c!.name).toBe(title)
  },
)

test.each([
  { namedByUser: undefined, name: "Offres de plomberie" },
  { namedByUser: true, name: "Analyse — lot 6" },
])("the backend's title takes the place of ours, not of the user's: $name", async ({ namedByUser, name }) => {
  vi.useFakeTimers()
  vi.stubGlobal("fetch", async () => Response.json({ conversation: { title: "Offres de plomberie" } }))
  const record = newLocalConversation("c", "Analyse — lot 6", 1)
  saveLocalConversations({ c: { ...record, extra: { ...record.extra, namedByUser } } })
  // Not awaited yet: the clock is false, and the polling can wait only while the next line moves
  // it.
  const taking = takeServerTitle("c")
  await vi.advanceTimersByTimeAsync(10_000)
  await taking
  expect(localConversations().c!.name).toBe(name)
  vi.useRealTimers()
})
