import { jsonOrThrow } from "../access/httpErrors.ts"

/** The messages of a stored conversation, as the chat shows them; none for one that the backend does not know yet. */
export async function loadHistoryMessages<ChatMessage>(
  conversationId: string,
  {
    baseUrl,
    headers,
    toChat,
    limit = 200,
    fetch = globalThis.fetch,
  }: {
    baseUrl: string
    headers: HeadersInit
    /** One stored message gives several messages of the chat. */
    toChat: (stored: unknown, conversationId: string) => ChatMessage[]
    limit?: number
    fetch?: typeof globalThis.fetch
  },
): Promise<ChatMessage[]> {
  if (!conversationId) return []
  const count = Math.min(10_000, Math.max(1, limit))
  const response = await fetch(
    `${baseUrl}/api/moex/conversations/${encodeURIComponent(conversationId)}?limit=${count}`,
    { headers },
  )
  if (response.status === 404) return []
  const { messages } = await jsonOrThrow<{ messages?: unknown[] }>(response)
  return (messages ?? []).flatMap((stored) => toChat(stored, conversationId))
}
