import type { MailConnectResult } from "#common/desktop/orvelDesktop.ts"
import type { LocalConversation } from "../conversations/localConversations.ts"

/** How most providers answer: a refusal is an answer with a text, not a failure. */
export type BridgeAnswer<Data = undefined> =
  | (Data extends undefined ? { success: true } : { success: true; data: Data })
  | { success: false; msg: string }

export interface ConversationCreation {
  id?: string
  name?: string
  extra?: { workspace?: string }
}

export interface ConversationUpdate {
  id: string
  updates: Partial<Omit<LocalConversation, "extra">> & { extra?: Partial<LocalConversation["extra"]> }
  /** Lays the new `extra` over the old one in place of replacing it. */
  mergeExtra?: boolean
}

export interface MessageToSend {
  conversation_id: string
  msg_id: string
  input: string
  files?: string[]
  executionMode?: string
}

/** One step of an assistant run, as every screen hears it. */
export interface ResponseStreamEvent {
  type: string
  data: unknown
  msg_id: string
  conversation_id: string
  hidden?: boolean
}

export interface ConversationListChange {
  /** Empty when several conversations may have changed. */
  conversationId: string
  action: "created" | "updated" | "removed"
}

export interface WorkspaceTreeNode {
  name: string
  fullPath: string
  relativePath: string
  isDir: boolean
  isFile: boolean
  lecture?: { etat: "partiel" | "inaccessible"; message: string }
  children?: WorkspaceTreeNode[]
}

export interface ConversationSearchRequest {
  keyword: string
  page?: number
  pageSize?: number
}

export interface ConversationSearchAnswer {
  items: {
    conversation: LocalConversation
    messageId: string
    messageType: "text"
    messageCreatedAt: number
    previewText: string
  }[]
  total: number
  page: number
  pageSize: number
  hasMore: boolean
}

export interface FileStreamUpdate {
  filePath: string
  content: string
  operation: string
}

export interface ApplicationLogEntry {
  tag: string
  message: string
  level: string
  data?: unknown
}

/** What the web mode's folder picker is asked to choose. */
export interface ShowOpenRequest {
  isFileMode?: boolean
  properties?: string[]
}

export type ConnectedMailbox = NonNullable<MailConnectResult["account"]>

export interface SystemInformation {
  cacheDir: string
  workDir: string
  logDir: string
  platform: string
  arch: string
}
