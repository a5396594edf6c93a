import { createContext, use, useEffect, useMemo, useState, useSyncExternalStore, type ReactNode } from "react"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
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

/** Reads the stored messages of the conversation into its rows. Answers whether they are there. */
export function useMessageLstCache(conversationId: string): boolean {
  const [loaded, setLoaded] = useState<string>()
  useEffect(() => {
    let left = false
    ipcBridge.database.getConversationMessages
      .invoke({ conversation_id: conversationId, page: 0, pageSize: 10_000 })
      .then((rows) => left || messagesOf(conversationId).hydrate(rows as UiMessage[]))
      .catch((error: unknown) =>
        console.error("[useMessageLstCache] Failed to load messages from database:", error),
      )
      .finally(() => left || setLoaded(conversationId))
    return () => void (left = true)
  }, [conversationId])
  return loaded === conversationId
}
