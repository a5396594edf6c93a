import type { ConversationSearchAnswer, ConversationSearchRequest } from "../bridge/channelRecords.ts"
import type { ConversationPlatform } from "./conversationPlatforms.ts"
import type { LocalConversation } from "./localConversations.ts"

/**
 * What the conversation's own code (interface/conversation) gives the channels that pages call. It is fetched with the
 * first call that needs it: the first screen has no conversation.
 */
export interface ConversationCore {
  /** Rejects with `ConversationRefuseeError` or `SessionExpiredError` only. */
  ensureBackendConversation(conversationId: string, title: string): Promise<void>
  conversationPlatformFor(conversationId: string): ConversationPlatform
  executionModeOf(conversationId: string): string | undefined
  /** Null for a conversation the backend does not know. */
  loadBackendConversation(conversationId: string): Promise<LocalConversation | null>
  searchConversationsProvider(request: ConversationSearchRequest): Promise<ConversationSearchAnswer>
  storedMessageToChat(stored: unknown, conversationId: string): unknown[]
}
