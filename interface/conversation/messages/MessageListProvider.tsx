import { createContext, use, useMemo, useSyncExternalStore, type ReactNode } from "react"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { useReading, type Reading } from "#interface/foundation/loading/useReading.ts"
import { holdMessages, messagesOf } from "./conversationMessages.ts"
import type { UiMessage } from "./uiMessage.ts"

interface Followed {
  subscribe(listener: () => void): () => void
  get(): readonly UiMessage[]
}

const MessageListContext = createContext<Followed | null>(null)

/** Lends the rows of one conversation to the screens inside. */
export function MessageListProvider({
  conversationId,
  children,
}: {
  conversationId: string
  children: ReactNode
}) {
  const followed = useMemo<Followed>(
    () => ({
      get: () => messagesOf(conversationId).get(),
      subscribe(listener) {
        const release = holdMessages(conversationId)
        const stop = messagesOf(conversationId).subscribe(listener)
        return () => {
          stop()
          release()
        }
      },
    }),
    [conversationId],
  )
  return <MessageListContext value={followed}>{children}</MessageListContext>
}

/** The rows, the oldest first. An answer changes the list once a frame at most, and in it only the rows it is about. */
export function useMessageList(): readonly UiMessage[] {
  const followed = use(MessageListContext)
  if (!followed) throw new Error("useMessageList must be used within MessageListProvider")
  return useSyncExternalStore(followed.subscribe, followed.get)
}

/** Reads the stored messages of the conversation into its rows; `data` is true once they are there. */
export function useMessageLstCache(conversationId: string): Reading<true> {
  return useReading(conversationId, async (id, signal) => {
    const rows = await ipcBridge.database.getConversationMessages.invoke({
      conversation_id: id,
      page: 0,
      pageSize: 10_000,
    })
    if (!signal.aborted) messagesOf(id).hydrate(rows as UiMessage[])
    return true as const
  })
}
