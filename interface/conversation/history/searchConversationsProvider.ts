import type { ConversationHit } from "#common/conversation/storedConversation.ts"
import { readJson } from "#interface/foundation/access/readJson.ts"
import type {
  ConversationSearchAnswer,
  ConversationSearchRequest,
} from "#interface/foundation/bridge/channelRecords.ts"
import { UNTITLED_CONVERSATION_NAME } from "#interface/foundation/conversations/conversationNames.ts"
import {
  localConversations,
  type ConversationMap,
} from "#interface/foundation/conversations/localConversations.ts"
import { newLocalConversation } from "#interface/foundation/conversations/newLocalConversation.ts"

type FoundMessage = ConversationSearchAnswer["items"][number]

/** Never rejects: without the backend, the titles known to this page are searched. */
export async function searchConversationsProvider(
  request: ConversationSearchRequest,
): Promise<ConversationSearchAnswer> {
  const keyword = request.keyword.trim()
  const pageSize = Math.min(100, Math.max(1, request.pageSize ?? 20))
  const page = Math.max(0, request.page ?? 0)
  const found = keyword === "" ? [] : await search(keyword)
  const end = (page + 1) * pageSize
  return {
    items: found.slice(page * pageSize, end),
    total: found.length,
    page,
    pageSize,
    hasMore: end < found.length,
  }
}

async function search(keyword: string): Promise<FoundMessage[]> {
  const known = localConversations()
  try {
    const hits = await readJson<ConversationHit[]>(`/api/moex/conversations?q=${encodeURIComponent(keyword)}`)
    return hits.map((hit) => fromBackend(hit, known))
  } catch {
    return searchTitles(keyword, known)
  }
}

function fromBackend(
  { id, title, createdAt, searchSnippet }: ConversationHit,
  known: ConversationMap,
): FoundMessage {
  const created = Date.parse(createdAt) || Date.now()
  return {
    conversation: known[id] ?? newLocalConversation(id, title || UNTITLED_CONVERSATION_NAME, created),
    messageId: `${id}::${searchSnippet ? "msg" : "title"}`,
    messageType: "text",
    messageCreatedAt: created,
    previewText: searchSnippet || title || "",
  }
}

function searchTitles(keyword: string, known: ConversationMap): FoundMessage[] {
  const wanted = keyword.toLowerCase()
  return Object.values(known)
    .filter(({ name }) => name.toLowerCase().includes(wanted))
    .sort((one, other) => other.modifyTime - one.modifyTime)
    .map((conversation) => ({
      conversation,
      messageId: `${conversation.id}::title`,
      messageType: "text",
      messageCreatedAt: conversation.modifyTime,
      previewText: conversation.name,
    }))
}
