/*
 * Keeps the open conversation tabs and the active one in React state, and hands them to the
 * components below through a context. The first state is read from browser storage, and each
 * change is written back. Changes go through the pure functions of conversationTabs.ts, applied as
 * state updaters. Bus and backend events use the same actions as the components do: a deleted
 * conversation loses its tab, a renamed one has its tab renamed.
 */
import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from "react"
import { conversation } from "../bridge/ipcBridge.ts"
import { localConversations, type LocalConversation } from "../conversations/localConversations.ts"
import { useEventBus } from "../state/eventBus.ts"
import { STORAGE_KEYS } from "../state/storageKeys.ts"
import { localStore } from "../storage/safeStorage.ts"
import {
  closeOtherTabs,
  closeTab,
  closeTabsToLeft,
  closeTabsToRight,
  NO_TABS,
  openTab,
  renameTab,
  tabsFromStorage,
  type ConversationTab,
  type ConversationTabs,
} from "./conversationTabs.ts"

export interface ConversationTabsContextValue extends ConversationTabs {
  activeTab: ConversationTab | undefined
  openTab(conversation: LocalConversation): void
  closeTab(id: string): void
  switchTab(id: string): void
  closeAllTabs(): void
  closeTabsToLeft(id: string): void
  closeTabsToRight(id: string): void
  closeOtherTabs(id: string): void
  updateTabName(id: string, name: string): void
}

export const ConversationTabsContext = createContext<ConversationTabsContextValue | null>(null)

export function ConversationTabsProvider({ children }: { children: ReactNode }) {
  const [tabs, setTabs] = useState(() => tabsFromStorage(localStore.getJson(STORAGE_KEYS.CONVERSATION_TABS)))
  // Also runs after the first render, so what tabsFromStorage made of the stored value is written
  // back. `void` drops the result, since an effect may return only a cleanup function.
  useEffect(() => void localStore.setJson(STORAGE_KEYS.CONVERSATION_TABS, tabs), [tabs])

  // Each action works from the state React passes in, never from `tabs` of a render. That allows
  // the empty dependency list, and the stable identity keeps the subscriptions below from being
  // renewed at every tab change.
  const actions = useMemo(
    () => ({
      openTab: (conversation: LocalConversation) => setTabs((before) => openTab(before, conversation)),
      closeTab: (id: string) => setTabs((before) => closeTab(before, id)),
      // The id isn't looked up among the tabs: one that has no tab leaves `activeTab` undefined.
      switchTab: (id: string) => setTabs((before) => ({ ...before, activeTabId: id })),
      closeAllTabs: () => setTabs(NO_TABS),
      closeTabsToLeft: (id: string) => setTabs((before) => closeTabsToLeft(before, id)),
      closeTabsToRight: (id: string) => setTabs((before) => closeTabsToRight(before, id)),
      closeOtherTabs: (id: string) => setTabs((before) => closeOtherTabs(before, id)),
      updateTabName: (id: string, name: string) => setTabs((before) => renameTab(before, id, name)),
    }),
    [],
  )
  useEventBus("conversation.deleted", actions.closeTab)
  // Named by the user, after his first words or by the backend: a tab shows the last name given.
  useEffect(
    () =>
      conversation.listChanged.on(({ conversationId }) => {
        // A conversation that is absent here or has an empty name leaves its tab as it was.
        const name = localConversations()[conversationId]?.name
        if (name) actions.updateTabName(conversationId, name)
      }),
    [actions],
  )

  const value = useMemo(
    () => ({ ...tabs, ...actions, activeTab: tabs.openTabs.find((tab) => tab.id === tabs.activeTabId) }),
    [tabs, actions],
  )
  return <ConversationTabsContext value={value}>{children}</ConversationTabsContext>
}

export function useConversationTabs(): ConversationTabsContextValue {
  const value = useContext(ConversationTabsContext)
  if (!value) throw new Error("useConversationTabs must be used within ConversationTabsProvider")
  return value
}
