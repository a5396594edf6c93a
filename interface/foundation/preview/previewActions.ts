/*
 * Builds the operations of the preview panel on top of a store, leaving the rules for tabs to the
 * pure functions of `previewTabs.ts`. Each change passes a function to `update`, so it starts from
 * the state of that moment. Saving is the one asynchronous action: it takes a copy of the tab,
 * waits for a place, then marks only the copied text as saved. The send box handler is kept
 * outside the store, so setting it changes no state.
 */
import { saveTextAs } from "../files/saveTextAs.ts"
import type { PageStore } from "../state/pageStore.ts"
import { randomBase36 } from "../state/randomText.ts"
import {
  CLOSED_PREVIEW,
  closeTab,
  findPreviewTab,
  openTab,
  withContents,
  type PreviewMetadata,
  type PreviewState,
  type PreviewTab,
} from "./previewTabs.ts"

export type SaveOutcome = "enregistre" | "annule" | "impossible"

export type PreviewActions = ReturnType<typeof createPreviewActions>

export function createPreviewActions({ get, update }: PageStore<PreviewState>) {
  let sendBoxHandler: ((text: string) => void) | null = null

  const find = (contentType: string, content?: string, metadata?: PreviewMetadata) =>
    findPreviewTab(get().tabs, contentType, content, metadata)

  // A null or unknown id matches no tab, so no content changes.
  const change = (id: string | null, changed: (tab: PreviewTab) => PreviewTab) =>
    update((before) => ({ ...before, tabs: before.tabs.map((tab) => (tab.id === id ? changed(tab) : tab)) }))

  const close = (id: string) => update((before) => closeTab(before, id))

  return {
    openPreview: (content: string, contentType: string, metadata?: PreviewMetadata) =>
      update((before) => openTab(before, content, contentType, metadata)),
    closePreview: () => update(() => CLOSED_PREVIEW),
    closeTab: close,
    switchTab: (id: string) => update((before) => ({ ...before, activeTabId: id })),
    // The original stays as it was, so the tab becomes dirty with the first difference and clean
    // again if the user types the original text back.
    updateContent: (text: string) =>
      change(get().activeTabId, (tab) => withContents(tab, text, tab.originalContent)),

    // The default is read at the moment of the call, so switching tabs during the save doesn't
    // change which one is saved.
    async saveContent(id: string | null = get().activeTabId): Promise<SaveOutcome> {
      const tab = get().tabs.find((one) => one.id === id)
      // Both a file path and a workspace are required; a tab known only by its title answers
      // "impossible" before any place is asked for.
      if (!tab?.metadata?.filePath || !tab.metadata.workspace) return "impossible"
      const place = await saveTextAs({ nom: tab.metadata.fileName || tab.title, texte: tab.content })
      // An empty answer leaves the tab, and its unsaved mark, untouched.
      if (!place) return "annule"
      // The user may have typed on while choosing the place.
      change(tab.id, (now) => withContents(now, now.content, tab.content))
      return "enregistre"
    },

    findPreviewTab: find,
    closePreviewByIdentity(contentType: string, content?: string, metadata?: PreviewMetadata): void {
      const tab = find(contentType, content, metadata)
      // When no tab matches, nothing is closed.
      if (tab) close(tab.id)
    },

    // With no handler set, the text is dropped rather than kept for later.
    addToSendBox: (text: string) => sendBoxHandler?.(text),
    /** The send box of the chat in view; the last one to come receives the texts. */
    setSendBoxHandler(handler: ((text: string) => void) | null): void {
      sendBoxHandler = handler
    },

    addDomSnippet: (tag: string, html: string) =>
      update((before) => ({
        ...before,
        domSnippets: [{ id: `snippet-${Date.now()}-${randomBase36(7)}`, tag, html }],
      })),
    removeDomSnippet: (id: string) =>
      update((before) => ({
        ...before,
        domSnippets: before.domSnippets.filter((snippet) => snippet.id !== id),
      })),
    clearDomSnippets: () => update((before) => ({ ...before, domSnippets: [] })),
  }
}
