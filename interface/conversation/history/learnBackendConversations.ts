import type { BackendConversation } from "#common/conversation/storedConversation.ts"
import { readJson } from "#interface/foundation/access/readJson.ts"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import {
  localConversations,
  saveLocalConversations,
} from "#interface/foundation/conversations/localConversations.ts"
import { toLocalConversation } from "./loadBackendConversation.ts"

/**
 * What a browser keeps is lost with its data, or at a sign-out; the backend still has the conversations. Those that this
 * page does not know join its list.
 */
export async function learnBackendConversations(): Promise<void> {
  const before = localConversations()
  const all = await readJson<BackendConversation[]>("/api/moex/conversations")
  const known = localConversations()
  // One that was known and is no longer has been deleted during the reading.
  const unknown = all.filter(({ id }) => !before[id] && !known[id])
  if (unknown.length === 0) return
  const learned = Object.fromEntries(unknown.map((one) => [one.id, toLocalConversation(one)]))
  saveLocalConversations({ ...known, ...learned })
  conversation.listChanged.emit({ conversationId: "", action: "updated" })
}
