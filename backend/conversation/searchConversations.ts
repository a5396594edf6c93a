/*
 * Looks for the words in titles and in messages, then keeps the conversations that the user may
 * read, in the order of `openConversations`. A conversation found by a message also gives that
 * message's id and a snippet.
 */
import type { ConversationHit } from "#common/conversation/storedConversation.ts"
import type { Call } from "#backend/http/route.ts"
import { conversations, messages } from "./conversationTables.ts"
import { openConversations } from "./openConversations.ts"
import { snippetAround } from "./snippetAround.ts"

/** The conversations whose title or one of whose messages holds the words, the last used first. */
export function searchConversations(
  call: Pick<Call, "records" | "rightsOn">,
  words: string,
): ConversationHit[] {
  const titled = new Set(call.records.list(conversations, { words }).map(({ id }) => id))
  const held = call.records.list(messages, { words, onePerParent: true })
  const first = new Map(held.map((message) => [message.parentId, message]))
  // Spares the reading of all open conversations when nothing was found.
  if (titled.size + first.size === 0) return []
  return openConversations(call)
    .filter(({ id }) => titled.has(id) || first.has(id))
    .map(({ id, title, createdAt }) => {
      const message = first.get(id)
      // For a hit by title alone this is undefined, and spreading it adds no field.
      const snippet = message && {
        messageId: message.id,
        searchSnippet: snippetAround(message.contentText, words),
      }
      return { id, title, createdAt, ...snippet }
    })
}
