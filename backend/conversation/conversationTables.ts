import type { BackendConversation, StoredMessage } from "#common/conversation/storedConversation.ts"
import type { Records } from "#backend/storage/records.ts"
import { recordTable, type Stored } from "#backend/storage/recordTable.ts"

export interface Conversation {
  title: string
  /** Their ids, the oldest first: the newest are found without going through every message there is. */
  messages: string[]
}

export type Message = Omit<StoredMessage, "id" | "createdAt" | "aborted">

export const conversations = recordTable<Conversation>("conversation")
export const messages = recordTable<Message>("message")

export function toBackendConversation(record: Stored<Conversation>): BackendConversation {
  const { id, title, projectId, createdAt, updatedAt } = record
  return { id, title, projectId, createdAt, updatedAt }
}

/** The last of these messages, the oldest first. */
export function lastMessages(records: Records, ids: string[], limit: number): Stored<Message>[] {
  return ids.slice(-limit).map((id) => records.get(messages, id))
}
