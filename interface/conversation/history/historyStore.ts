/*
 * Holds one conversation list for the whole page, with the marks for running and unread ones, and
 * gives it to components through useConversationHistory. The first component to mount starts the
 * tracking; from then on events reload the list through refreshConversationHistory, while changes
 * of the run state go through markRuns and touch only the marks. Both write to the same page
 * store, each keeping the fields of the other.
 */
import { useEffect, useMemo, useSyncExternalStore } from "react"
import { conversation, ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { runningConversations, subscribeRunState } from "#interface/foundation/conversations/runState.ts"
import { subscribeEventBus } from "#interface/foundation/state/eventBus.ts"
import { createPageStore } from "#interface/foundation/state/pageStore.ts"
import { LOCAL_CONVERSATIONS_KEY } from "#interface/foundation/state/storageKeys.ts"
import { onLocalStateCleared } from "#interface/foundation/storage/clearLocalConversationState.ts"

export interface ConversationHistory {
  /** False until the first reading has ended: an empty list says nothing before. */
  isRead: boolean
  conversations: readonly LocalConversation[]
  /** The agent works on them. */
  generatingConversationIds: ReadonlySet<string>
  /** The agent finished while the user was elsewhere. */
  completionUnreadConversationIds: ReadonlySet<string>
}

/**
 * Also the state to which a clearing of the local data returns, so isRead becomes false again
 * until the next reading ends.
 */
const EMPTY: ConversationHistory = {
  isRead: false,
  conversations: [],
  generatingConversationIds: new Set(),
  completionUnreadConversationIds: new Set(),
}

const history = createPageStore(EMPTY)
/**
 * Kept outside the store because no drawing depends on it: markRuns reads it when a run ends.
 */
let activeConversation: string | null = null
let isTracking = false
/**
 * Number of the reading asked for last; an answer with a lower number is thrown away.
 */
let lastLoad = 0

/** Of several readings under way, the one asked for last tells the truth. */
export async function refreshConversationHistory(): Promise<void> {
  const load = ++lastLoad
  // Stays empty if the reading fails; isRead turns true all the same, so the wait on screen ends.
  let conversations: LocalConversation[] = []
  try {
    const all = await ipcBridge.database.getUserConversations.invoke({ page: 0, pageSize: 10_000 })
    conversations = all.filter(({ extra }) => extra.isHealthCheck !== true && !extra.teamId)
  } catch (error) {
    console.error("[WorkspaceGroupedHistory] Failed to load conversations:", error)
  }
  if (load === lastLoad) history.update((before) => ({ ...before, isRead: true, conversations }))
}

/** From here on the list and its marks follow what happens in the page. */
export function startHistoryTracking(): void {
  // Each component that uses the hook calls this, but the listeners must be added once. They are
  // not removed when a component unmounts.
  if (isTracking) return
  isTracking = true
  const refresh = () => void refreshConversationHistory()
  refresh()
  subscribeEventBus("chat.history.refresh", refresh)
  // Another window changed them; without a key, everything was removed.
  window.addEventListener("storage", ({ key }) => {
    if (key === LOCAL_CONVERSATIONS_KEY || key === null) refresh()
  })
  subscribeRunState(markRuns)
  conversation.listChanged.on(({ conversationId, action }) => {
    // The mark of a deleted conversation is not part of the list, so reading again would not
    // remove it.
    if (action === "removed") clearCompletionUnread(conversationId)
    refresh()
  })
  onLocalStateCleared(() => {
    // The refresh that follows takes a new number, so a reading begun before the clearing cannot
    // bring the old list back.
    history.update(() => EMPTY)
    refresh()
  })
}

function markRuns(): void {
  history.update((before) => {
    const running = new Set(runningConversations())
    const known = before.generatingConversationIds
    const ended = [...known].filter((id) => !running.has(id))
    // If none has ended, every known one still runs, and equal sizes then mean equal sets.
    // Returning the same object leaves the state as it was.
    if (ended.length === 0 && running.size === known.size) return before
    // With a and b known, none running and a on screen, only b becomes unread.
    const news = ended.filter((id) => id !== activeConversation)
    return {
      ...before,
      generatingConversationIds: running,
      completionUnreadConversationIds: new Set([...before.completionUnreadConversationIds, ...news]),
    }
  })
}

export function clearCompletionUnread(id: string): void {
  history.update((before) => {
    const unread = new Set(before.completionUnreadConversationIds)
    // delete tells whether the id was there; if not, the state object stays the same.
    return unread.delete(id) ? { ...before, completionUnreadConversationIds: unread } : before
  })
}

/** The conversation on screen, or none: what finishes there is not news. */
export function setActiveConversation(id: string | null): void {
  activeConversation = id
}

export function useConversationHistory() {
  useEffect(startHistoryTracking, [])
  const known = useSyncExternalStore(history.subscribe, history.get)
  // The object changes only with the store's state, so components may depend on its identity.
  return useMemo(
    () => ({
      isRead: known.isRead,
      conversations: known.conversations,
      isConversationGenerating: (id: string) => known.generatingConversationIds.has(id),
      hasCompletionUnread: (id: string) => known.completionUnreadConversationIds.has(id),
      clearCompletionUnread,
      setActiveConversation,
    }),
    [known],
  )
}
