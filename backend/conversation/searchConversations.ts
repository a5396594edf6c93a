import { setImmediate as nextTurn } from "node:timers/promises"
import type { ConversationHit } from "#common/conversation/storedConversation.ts"
import { foldAccents } from "#common/texts/foldAccents.ts"
import type { Call } from "#backend/http/route.ts"
import { projects } from "#backend/projects/projectTable.ts"
import { conversations, messages } from "./conversationTables.ts"
import { snippetAround } from "./snippetAround.ts"

/** How long the search may hold the service before it lets other calls pass. */
const SLICE_MS = 15

/** The conversations whose title or messages hold the words, the last used first. */
export async function searchConversations({
  records,
  rightsOn,
  query: { q },
}: Call<string, unknown, { q: string }>): Promise<ConversationHit[]> {
  const words = foldAccents(q.trim())
  if (!words) return []
  const open = new Set(
    records
      .list(projects)
      .filter((project) => rightsOn(project).permissions.includes("CHAT"))
      .map(({ id }) => id),
  )
  const hits: ConversationHit[] = []
  let sliceEnd = performance.now() + SLICE_MS
  const all = records.list(conversations).toSorted((one, other) => (one.updatedAt < other.updatedAt ? 1 : -1))
  for (const { id, title, createdAt, projectId, messages: ids } of all) {
    if (projectId && !open.has(projectId)) continue
    const snippet = snippetIn(ids)
    if (snippet !== undefined || foldAccents(title).includes(words))
      hits.push({ id, title, createdAt, searchSnippet: snippet })
    if (performance.now() < sliceEnd) continue
    await nextTurn()
    sliceEnd = performance.now() + SLICE_MS
  }
  return hits

  function snippetIn(ids: string[]): string | undefined {
    for (const id of ids) {
      // Deleted meanwhile, it is no hit any more.
      const text = records.find(messages, id)?.contentText
      if (text && foldAccents(text).includes(words)) return snippetAround(text, words)
    }
    return undefined
  }
}
