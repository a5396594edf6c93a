/*
 * Holds the state of the preview panel in a store created once per provider and hands it to
 * components through a context. The store starts from the tabs kept in local storage, and the
 * actions change it. Two effects run beside it: one writes changed tabs back to storage, the other
 * brings in files the agent writes. A third closes the panel when local state is cleared. Stored
 * tabs and open tabs are compared by reference, so each update must replace the `tabs` array and
 * never alter it in place.
 */
import {
  createContext,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
  type ReactNode,
} from "react"
import { ipcBridge } from "../bridge/ipcBridge.ts"
import { createPageStore, type PageStore } from "../state/pageStore.ts"
import { onLocalStateCleared } from "../storage/clearLocalConversationState.ts"
import { readPreviewTabs, saveActivePreviewTab, savePreviewTabs } from "./previewStorage.ts"
import { createPreviewActions, type PreviewActions } from "./previewActions.ts"
import {
  CLOSED_PREVIEW,
  closeTabOfFile,
  followFile,
  type PreviewState,
  type PreviewTab,
} from "./previewTabs.ts"

export interface PreviewContextValue extends PreviewState, PreviewActions {
  activeTab: PreviewTab | undefined
}

/**
 * Null stands for "no provider above", which `usePreviewContext` turns into an error.
 */
const PreviewContext = createContext<PreviewContextValue | null>(null)

const SAVE_DELAY_MS = 150
const FILE_REST_MS = 500

export function PreviewProvider({ children }: { children: ReactNode }) {
  // The stored part holds only `tabs` and `activeTabId`, so a restored panel starts closed and
  // without snippets.
  const [store] = useState(() => createPageStore<PreviewState>({ ...CLOSED_PREVIEW, ...readPreviewTabs() }))
  const [actions] = useState(() => createPreviewActions(store))
  const state = useSyncExternalStore(store.subscribe, store.get)

  useEffect(() => keepTabs(store), [store])
  useEffect(() => followWrittenFiles(store), [store])
  useEffect(() => onLocalStateCleared(actions.closePreview), [actions])

  const value = useMemo(
    () => ({ ...state, ...actions, activeTab: state.tabs.find((tab) => tab.id === state.activeTabId) }),
    [state, actions],
  )
  return <PreviewContext value={value}>{children}</PreviewContext>
}

/** Writes only what changed in this window: another one may have written since. */
function keepTabs({ get, subscribe }: PageStore<PreviewState>): () => void {
  // `kept` is the list last written or read, `seen` the latest in the store; a save is due only
  // while they differ.
  let { tabs: kept, activeTabId: keptActive } = get()
  let seen = kept
  let timer: ReturnType<typeof setTimeout> | undefined

  const save = () => {
    // A save forced by pagehide or unmounting replaces the delayed one, which would otherwise
    // still fire.
    clearTimeout(timer)
    if (seen !== kept) savePreviewTabs(seen)
    kept = seen
  }
  const stopFollowing = subscribe(() => {
    const { tabs, activeTabId } = get()
    // The active id is written at once, without waiting for the delay of the tabs.
    if (activeTabId !== keptActive) saveActivePreviewTab(activeTabId)
    keptActive = activeTabId
    // Changes to the snippets or the open state leave `tabs` as it was and must not restart the
    // timer.
    if (tabs === seen) return
    seen = tabs
    clearTimeout(timer)
    timer = setTimeout(save, SAVE_DELAY_MS)
  })
  // The last words typed before the window closes count too.
  window.addEventListener("pagehide", save)
  return () => {
    // Saving first keeps the typing of the last 150 ms when the provider unmounts.
    save()
    stopFollowing()
    window.removeEventListener("pagehide", save)
  }
}

/** A file that the agent writes is shown once it rests, since it comes in many pieces. */
function followWrittenFiles({ update }: PageStore<PreviewState>): () => void {
  const pending = new Map<string, ReturnType<typeof setTimeout>>()
  const stopListening = ipcBridge.fileStream.contentUpdate.on(({ filePath, content, operation }) => {
    // Only the latest content of a file may land, so each event cancels the one still waiting for
    // the same path, a deletion included.
    clearTimeout(pending.get(filePath))
    if (operation === "delete") update((before) => closeTabOfFile(before, filePath))
    else
      pending.set(
        filePath,
        setTimeout(() => update((now) => followFile(now, filePath, content)), FILE_REST_MS),
      )
  })
  return () => {
    stopListening()
    // A timer left running would update the store after its provider is gone.
    for (const timer of pending.values()) clearTimeout(timer)
  }
}

export function usePreviewContext(): PreviewContextValue {
  const value = useContext(PreviewContext)
  if (!value) throw new Error("usePreviewContext must be used within PreviewProvider")
  return value
}
