/*
 * Fetches one conversation from the backend and converts it into the record that the interface
 * keeps locally. An unknown id gives null, whereas other failed answers throw, so callers can tell
 * a missing conversation from a failed request. The conversion is exported for records obtained in
 * another way.
 */
import type { BackendConversation } from "#common/conversation/storedConversation.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { UNTITLED_CONVERSATION_NAME } from "#interface/foundation/conversations/conversationNames.ts"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { newLocalConversation } from "#interface/foundation/conversations/newLocalConversation.ts"

/** A conversation that this page has not seen yet; null when the backend does not know it either. */
export async function loadBackendConversation(id: string): Promise<LocalConversation | null> {
  const response = await authFetch(
    `${backendBaseUrl}/api/moex/conversations/${encodeURIComponent(id)}?limit=1`,
  )
  if (response.status === 404) return null
  if (!response.ok) throw new Error("Impossible de charger cette conversation. Réessayez.")
  const { conversation } = (await response.json()) as { conversation?: BackendConversation }
  // An answer without a conversation, or with one of another id, is treated as not found.
  return conversation?.id === id ? toLocalConversation(conversation) : null
}

export function toLocalConversation(conversation: BackendConversation): LocalConversation {
  const { id, title, projectId, createdAt, updatedAt } = conversation
  // An empty title gets the untitled name, and the date text becomes a number of milliseconds. The
  // same creation date stands in below when there is no `updatedAt`, and a null project becomes
  // undefined.
  const record = newLocalConversation(id, title || UNTITLED_CONVERSATION_NAME, Date.parse(createdAt))
  return {
    ...record,
    modifyTime: Date.parse(updatedAt || createdAt),
    extra: { ...record.extra, orvelProjectId: projectId ?? undefined },
  }
}
