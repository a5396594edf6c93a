/*
 * Keeps the page's conversations as one JSON map in local storage, keyed by id. Each read goes
 * back to `localStore` and each save replaces the whole map, so a change must start from a full
 * read, as `deleteProjectConversations` does; saving a partial map drops the rest. Two saves based
 * on the same read do not merge: the later one wins.
 */
import type { ModelSelection } from "../access/defaultModel.ts"
import { LOCAL_CONVERSATIONS_KEY } from "../state/storageKeys.ts"
import { localStore } from "../storage/safeStorage.ts"

export interface ConversationExtra {
  workspace: string
  customWorkspace: boolean
  orvelProjectId?: string
  pinned?: boolean
  pinnedAt?: number
  sortOrder?: number
  namedByUser?: boolean
  lastTokenUsage?: { totalTokens: number }
  /** Screens keep what they need with the conversation. */
  [field: string]: unknown
}

/** A conversation as this page knows it; the backend keeps its messages. */
export interface LocalConversation {
  id: string
  name: string
  type: string
  createTime: number
  modifyTime: number
  /**
   * The type leaves the key out, but an object carrying one may still be assigned here; the
   * removal itself happens on saving.
   */
  model: Omit<ModelSelection, "apiKey">
  status?: string
  extra: ConversationExtra
}

export type ConversationMap = Record<string, LocalConversation>

export function localConversations(): ConversationMap {
  const stored = localStore.getJson(LOCAL_CONVERSATIONS_KEY)
  // An array is an object too, so it is excluded by name. Only the outer shape is checked: the
  // records inside are taken as they are.
  return typeof stored === "object" && stored !== null && !Array.isArray(stored)
    ? (stored as ConversationMap)
    : {}
}

/** The key of a model provider never enters the browser's storage, whatever record carried it here. */
export function saveLocalConversations(conversations: ConversationMap): void {
  // The replacer sees properties at every depth, and answering undefined leaves the property out
  // of the JSON. The objects passed in keep theirs.
  const withoutKeys = JSON.stringify(conversations, (name, value: unknown) =>
    name === "apiKey" ? undefined : value,
  )
  localStore.set(LOCAL_CONVERSATIONS_KEY, withoutKeys)
}

export function conversationProjectId(conversation: LocalConversation | undefined): string | undefined {
  // `extra` is read with `?.` although its type requires it, since a stored record may lack it.
  const projectId = conversation?.extra?.orvelProjectId
  return typeof projectId === "string" && projectId !== "" ? projectId : undefined
}

export function projectOfConversation(id: string): string | undefined {
  return conversationProjectId(localConversations()[id])
}

export function deleteProjectConversations(projectId: string): void {
  // Conversations without a project give undefined and are kept. An empty `projectId` therefore
  // deletes nothing, because "" is never given as a project.
  const kept = Object.entries(localConversations()).filter(
    ([, conversation]) => conversationProjectId(conversation) !== projectId,
  )
  saveLocalConversations(Object.fromEntries(kept))
}
