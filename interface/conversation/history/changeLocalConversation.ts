import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import {
  localConversations,
  saveLocalConversations,
  type LocalConversation,
} from "#interface/foundation/conversations/localConversations.ts"

/** Changes what this page knows of a conversation, and tells the lists. The last use of the conversation stays. */
export function changeLocalConversation(
  id: string,
  change: (before: LocalConversation) => Partial<LocalConversation> | undefined,
): void {
  const known = localConversations()
  const before = known[id]
  const changes = before && change(before)
  if (!changes) return
  saveLocalConversations({ ...known, [id]: { ...before, ...changes } })
  conversation.listChanged.emit({ conversationId: id, action: "updated" })
}
