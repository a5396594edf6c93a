import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { createMessageStore, type MessageStore } from "./createMessageStore.ts"
import { onNextFrame } from "./onNextFrame.ts"
import { transformMessage } from "./transformMessage.ts"

interface Kept {
  store: MessageStore
  holders: number
  stopListening(): void
}

const kept = new Map<string, Kept>()

/** The rows of a conversation. They follow the answer by themselves. */
export function messagesOf(conversationId: string): MessageStore {
  return keptOf(conversationId).store
}

/**
 * Keeps the rows until the returned function is called. Screens that show them do, and so does a run: whoever leaves a
 * conversation and comes back finds the answer whole.
 */
export function holdMessages(conversationId: string): () => void {
  const entry = keptOf(conversationId)
  entry.holders++
  return () => {
    entry.holders--
    if (entry.holders > 0) return
    entry.stopListening()
    kept.delete(conversationId)
  }
}

function keptOf(conversationId: string): Kept {
  const known = kept.get(conversationId)
  if (known) return known
  const store = createMessageStore(onNextFrame)
  const stopListening = conversation.responseStream.on((event) => {
    const message = event.conversation_id === conversationId && transformMessage(event)
    if (message) store.merge(message)
  })
  const entry = { store, holders: 0, stopListening }
  kept.set(conversationId, entry)
  return entry
}
