/*
 * Answers a keyword search one page at a time, putting conversations whose local name matches
 * ahead of the backend's hits. Page 0 runs the search and keeps the complete result in a module
 * variable, from which later pages of the same keyword are cut. If the request fails, the local
 * matches alone are the answer.
 */
import type { ConversationHit } from "#common/conversation/storedConversation.ts"
import { foldAccents } from "#common/texts/foldAccents.ts"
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

/** The pages of one search come from one reading: nothing is missed between them, nor shown twice. */
let lastSearch: { keyword: string; found: FoundMessage[] } | undefined

/** Never rejects: without the backend, the names known to this page are searched. */
export async function searchConversationsProvider(
  request: ConversationSearchRequest,
): Promise<ConversationSearchAnswer> {
  const keyword = request.keyword.trim()
  // A missing size becomes 20 and the rest is held between 1 and 100: 0 gives 1, 500 gives 100.
  const pageSize = Math.min(100, Math.max(1, request.pageSize ?? 20))
  const page = Math.max(0, request.page ?? 0)
  // Page 0 searches afresh even for an unchanged keyword. A later page does so too when another
  // keyword was searched in between.
  const isGoingOn = page > 0 && lastSearch?.keyword === keyword
  const found = isGoingOn ? lastSearch!.found : keyword === "" ? [] : await search(keyword)
  lastSearch = { keyword, found }
  // With 45 found, page 2 and size 20, the end is 60: the slice holds the last 5 and `hasMore` is
  // false.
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
  // Matched before the request, so that the catch below has them at hand.
  const named = searchNames(keyword, known)
  try {
    const hits = await readJson<ConversationHit[]>(`/api/moex/conversations?q=${encodeURIComponent(keyword)}`)
    // A conversation found on both sides is shown once, as the backend's hit, which may carry a
    // message and a snippet.
    const found = new Set(hits.map(({ id }) => id))
    // The backend does not know the names that the user gave.
    const others = named.filter(({ conversation }) => !found.has(conversation.id))
    return [...others, ...hits.map((hit) => fromBackend(hit, known))]
  } catch {
    return named
  }
}

function fromBackend(
  { id, title, createdAt, messageId, searchSnippet }: ConversationHit,
  known: ConversationMap,
): FoundMessage {
  // A date that cannot be parsed gives NaN, which falls through to the present time.
  const created = Date.parse(createdAt) || Date.now()
  return {
    conversation: known[id] ?? newLocalConversation(id, title || UNTITLED_CONVERSATION_NAME, created),
    messageId: messageId ?? `${id}::${searchSnippet ? "msg" : "title"}`,
    messageType: "text",
    messageCreatedAt: created,
    previewText: searchSnippet || title || "",
  }
}

function searchNames(keyword: string, known: ConversationMap): FoundMessage[] {
  // Keyword and names go through the same folding, so that they are compared in one form.
  const wanted = foldAccents(keyword)
  return Object.values(known)
    .filter(({ name }) => foldAccents(name).includes(wanted))
    .sort((one, other) => other.modifyTime - one.modifyTime)
    .map((conversation) => ({
      conversation,
      messageId: `${conversation.id}::title`,
      messageType: "text",
      messageCreatedAt: conversation.modifyTime,
      previewText: conversation.name,
    }))
}
