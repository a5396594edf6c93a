import { useSyncExternalStore } from "react"
import type { SelectedWorkspaceItem } from "#interface/foundation/state/eventBus.ts"
import { createPageStore } from "#interface/foundation/state/pageStore.ts"
import { DRAFTS_KEY } from "#interface/foundation/state/storageKeys.ts"
import { onLocalStateCleared } from "#interface/foundation/storage/clearLocalConversationState.ts"
import { sessionStore } from "#interface/foundation/storage/safeStorage.ts"
import { distinctPaths } from "./attachedFiles.ts"

/** What the user has begun to write in a conversation. It stays as long as the window, through its reloads. */
export interface SendBoxDraft {
  content: string
  /** Attached files, by their paths. */
  uploadFile: string[]
  /** Files and folders chosen in the workspace. */
  atPath: (string | SelectedWorkspaceItem)[]
}

const EMPTY_DRAFT: SendBoxDraft = { content: "", uploadFile: [], atPath: [] }

type Drafts = Readonly<Record<string, SendBoxDraft>>
const drafts = createPageStore<Drafts>((sessionStore.getJson(DRAFTS_KEY) as Drafts | undefined) ?? {})
globalThis.addEventListener?.("pagehide", () => sessionStore.setJson(DRAFTS_KEY, drafts.get()))
onLocalStateCleared(() => {
  drafts.update(() => ({}))
  sessionStore.set(DRAFTS_KEY, null)
})

export function draftOf(conversationId: string): SendBoxDraft {
  return drafts.get()[conversationId] ?? EMPTY_DRAFT
}

export function useOrvelDraft(conversationId: string): SendBoxDraft {
  return useSyncExternalStore(drafts.subscribe, () => draftOf(conversationId))
}

export function changeDraft(
  conversationId: string,
  change: (before: SendBoxDraft) => Partial<SendBoxDraft>,
): void {
  const before = draftOf(conversationId)
  drafts.update((all) => ({ ...all, [conversationId]: { ...before, ...change(before) } }))
}

export function addFilesToDraft(conversationId: string, paths: readonly string[]): void {
  changeDraft(conversationId, ({ uploadFile }) => ({ uploadFile: distinctPaths([...uploadFile, ...paths]) }))
}

/** Puts back what could not be sent, or is to be changed: before what the user has typed since, never over it. */
export function giveBackToDraft(
  conversationId: string,
  { input, files }: { input: string; files: readonly string[] },
): void {
  changeDraft(conversationId, ({ content, uploadFile }) => ({
    content: content.trim() === "" ? input : `${input}\n\n${content}`,
    uploadFile: distinctPaths([...files, ...uploadFile]),
  }))
}
