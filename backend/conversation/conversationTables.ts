/*
 * Declares the tables of conversations and of their messages, with the two readings that the
 * routes and the agent share. Messages have their conversation as parent, and both tables name the
 * field that searches look in.
 */
import type { BackendConversation, StoredMessage } from "#common/conversation/storedConversation.ts"
import type { Records } from "#backend/storage/records.ts"
import { recordTable, type Stored } from "#backend/storage/recordTable.ts"

export interface Conversation {
  title: string
}

/**
 * `aborted` is not stored: it is worked out from the mode on reading.
 */
export type Message = Omit<StoredMessage, "id" | "createdAt" | "aborted">

export const conversations = recordTable<Conversation>("conversation", { searched: ["title"] })
export const messages = recordTable<Message>("message", { parent: conversations, searched: ["contentText"] })

export function toBackendConversation(record: Stored<Conversation>): BackendConversation {
  const { id, title, projectId, createdAt, updatedAt } = record
  return { id, title, projectId, createdAt, updatedAt }
}

/** The last messages, the oldest first. */
export function lastMessages(records: Records, conversation: string, limit: number): Stored<Message>[] {
  // Descending order makes the limit keep the newest: of four messages, a limit of 2 takes the
  // fourth and third, then turns them round.
  return records.list(messages, { parent: conversation, descending: true, limit }).reverse()
}
