import { setImmediate as nextTurn } from "node:timers/promises"
import type { ConversationHit } from "#common/conversation/storedConversation.ts"
import { foldAccents } from "#common/texts/foldAccents.ts"
import type { Call } from "#backend/http/route.ts"
import { messages } from "./conversationTables.ts"
import { openConversations } from "./openConversations.ts"
import { snippetAround } from "./snippetAround.ts"

/** How long the search may hold the service before it lets other calls pass. */
const SLICE_MS = 15

/** The conversations whose title or messages hold the words, the last used first. */
export async function searchConversations(
  call: Pick<Call, "records" | "rightsOn">,
  q: string,
): Promise<ConversationHit[]> {
  const words = foldAccents(q.trim())
  if (!words) return []
  const hits: ConversationHit[] = []
  let sliceEnd = performance.now() + SLICE_MS
  for (const { id, title, createdAt, messages: ids } of openConversations(call)) {
    const found = findIn(ids)
    if (found || foldAccents(title).includes(words)) hits.push({ id, title, createdAt, ...found })
    if (performance.now() < sliceEnd) continue
    await nextTurn()
    sliceEnd = performance.now() + SLICE_MS
  }
  return hits

  function findIn(ids: string[]): Pick<ConversationHit, "messageId" | "searchSnippet"> | undefined {
    for (const messageId of ids) {
      // Deleted meanwhile, it is no hit any more.
      const text = call.records.find(messages, messageId)?.contentText
      if (text && foldAccents(text).includes(words))
        return { messageId, searchSnippet: snippetAround(text, words) }
    }
    return undefined
  }
}
