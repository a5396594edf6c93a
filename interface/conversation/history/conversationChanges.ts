import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import type {
  ConversationExtra,
  LocalConversation,
} from "#interface/foundation/conversations/localConversations.ts"
import { eventBus } from "#interface/foundation/state/eventBus.ts"
import { isPinned } from "./groupHistory.ts"
import type { SortOrder } from "./sortOrders.ts"

/** Changes a conversation for the user, and tells every list, tab and page that shows it. Answers whether it was done. */
async function change(
  id: string,
  { name, ...extra }: Partial<ConversationExtra> & { name?: string },
): Promise<boolean> {
  try {
    const updates = { ...(name !== undefined && { name }), extra }
    if (!(await conversation.update.invoke({ id, updates, mergeExtra: true }))) return false
  } catch (error) {
    console.error("Failed to update conversation:", error)
    return false
  }
  conversation.listChanged.emit({ conversationId: id, action: "updated" })
  return true
}

/** From then on, no title found by the backend takes the place of the user's. */
export function renameConversation(id: string, name: string): Promise<boolean> {
  return change(id, { name, namedByUser: true })
}

export function togglePin(pinned: LocalConversation): Promise<boolean> {
  return change(
    pinned.id,
    isPinned(pinned) ? { pinned: false, pinnedAt: undefined } : { pinned: true, pinnedAt: Date.now() },
  )
}

export async function storeSortOrders(orders: readonly SortOrder[]): Promise<void> {
  await Promise.all(orders.map(({ id, sortOrder }) => change(id, { sortOrder })))
}

async function removeConversation(id: string): Promise<boolean> {
  try {
    if (!(await conversation.remove.invoke({ id }))) return false
  } catch (error) {
    console.error("Failed to remove conversation:", error)
    return false
  }
  eventBus.emit("conversation.deleted", id)
  return true
}

/** A browser refuses hundreds of requests at once. */
const REMOVED_AT_ONCE = 6

/** Answers those that are gone; the backend may keep some. */
export async function removeConversations(ids: readonly string[]): Promise<string[]> {
  const removed: string[] = []
  const waiting = ids.values()
  const removeNext = async () => {
    for (const id of waiting) if (await removeConversation(id)) removed.push(id)
  }
  await Promise.all(Array.from({ length: REMOVED_AT_ONCE }, removeNext))
  return removed
}
