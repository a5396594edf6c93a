/*
 * Computes the next state of the tab bar from the present one, without changing the object it was
 * given. Where an operation finds nothing to do, most functions return the very same object, which
 * lets React skip the render and the provider skip its write to storage. The state comes from
 * storage or from NO_TABS, and passes through one function per user action.
 */
import type { LocalConversation } from "../conversations/localConversations.ts"

export interface ConversationTab {
  id: string
  name: string
  workspace: string
  type: string
}

export interface ConversationTabs {
  openTabs: ConversationTab[]
  /**
   * Can name a conversation that has no tab, as after openTab with one outside a folder of the
   * user's.
   */
  activeTabId: string | null
}

export const NO_TABS: ConversationTabs = { openTabs: [], activeTabId: null }

export function openTab(tabs: ConversationTabs, conversation: LocalConversation): ConversationTabs {
  const { id, name, type, extra } = conversation
  // Tabs are for conversations that share a folder of the user's.
  if (extra?.customWorkspace !== true) return { openTabs: [], activeTabId: id }
  const open = tabs.openTabs.some((tab) => tab.id === id)
  const opened = { id, name, workspace: extra.workspace || "", type }
  // A tab already open keeps its place, name and workspace; only the active id changes. New names
  // come through renameTab.
  return { openTabs: open ? tabs.openTabs : [...tabs.openTabs, opened], activeTabId: id }
}

/** Keeps some tabs; when the active one goes, `next` takes its place. */
function keepTabs(
  { activeTabId }: ConversationTabs,
  kept: ConversationTab[],
  next: string | null,
): ConversationTabs {
  const activeStays = kept.some((tab) => tab.id === activeTabId)
  return { openTabs: kept, activeTabId: activeStays ? activeTabId : next }
}

export function closeTab(tabs: ConversationTabs, id: string): ConversationTabs {
  const kept = tabs.openTabs.filter((tab) => tab.id !== id)
  // When the active tab closes, the last remaining one takes over, not the neighbour: closing "a"
  // of a, b, c activates "c". With none left the active id is null.
  return {
    openTabs: kept,
    activeTabId: tabs.activeTabId === id ? (kept.at(-1)?.id ?? null) : tabs.activeTabId,
  }
}

export function closeTabsToLeft(tabs: ConversationTabs, id: string): ConversationTabs {
  const position = tabs.openTabs.findIndex((tab) => tab.id === id)
  // Covers both an absent tab (-1) and the first one (0), which has nothing to its left.
  return position <= 0 ? tabs : keepTabs(tabs, tabs.openTabs.slice(position), id)
}

export function closeTabsToRight(tabs: ConversationTabs, id: string): ConversationTabs {
  const position = tabs.openTabs.findIndex((tab) => tab.id === id)
  return position < 0 || position === tabs.openTabs.length - 1
    ? tabs
    : keepTabs(tabs, tabs.openTabs.slice(0, position + 1), id)
}

export function closeOtherTabs(tabs: ConversationTabs, id: string): ConversationTabs {
  const only = tabs.openTabs.filter((tab) => tab.id === id)
  // Without this check, an id that has no tab would close them all.
  return only.length > 0 ? { openTabs: only, activeTabId: id } : tabs
}

export function renameTab(tabs: ConversationTabs, id: string, name: string): ConversationTabs {
  // An unknown id or an unchanged name returns the same object, so a repeated notice of the same
  // name causes no render.
  if (!tabs.openTabs.some((tab) => tab.id === id && tab.name !== name)) return tabs
  return { ...tabs, openTabs: tabs.openTabs.map((tab) => (tab.id === id ? { ...tab, name } : tab)) }
}

export function tabsFromStorage(stored: unknown): ConversationTabs {
  const { openTabs, activeTabId } = (stored ?? {}) as Partial<ConversationTabs>
  // Null, or a stored value without an array of tabs, starts with none; a missing active id
  // becomes null.
  return Array.isArray(openTabs) ? { openTabs, activeTabId: activeTabId ?? null } : NO_TABS
}
