/*
 * Flattens the grouped history into one array of rows, so that a list drawing only what is in
 * sight can address each header and conversation by index. Sections become a header followed by
 * their items, and a workspace among those items becomes a header with its own conversations. What
 * is folded keeps its header and loses its rows. A section with one conversation and a closed
 * workspace of three gives three rows; reduced to icons it gives four, all conversations.
 */
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import type { HistoryGroups, TimelineSection, WorkspaceGroup } from "../groupHistory.ts"

/** One line of the list. */
export type HistoryRow =
  | { type: "section"; key: string; label: string; isOpen: boolean }
  | { type: "workspace"; key: string; group: WorkspaceGroup; isOpen: boolean }
  | { type: "conversation"; key: string; conversation: LocalConversation; isIndented: boolean }

interface Shown {
  /** Reduced to icons, the list has no headers and folds nothing. */
  collapsed: boolean
  /**
   * The two lists work in opposite ways: a section is open unless named here, a workspace is
   * closed unless named in `expandedWorkspaces`.
   */
  foldedSections: readonly string[]
  expandedWorkspaces: readonly string[]
}

export function timelineRows(sections: readonly TimelineSection[], shown: Shown): HistoryRow[] {
  const { collapsed, foldedSections } = shown
  return sections.flatMap(({ timeline, items }) => {
    const isOpen = collapsed || !foldedSections.includes(timeline)
    const header: HistoryRow = { type: "section", key: `section:${timeline}`, label: timeline, isOpen }
    const rows = isOpen
      ? items.flatMap((item) =>
          item.type === "conversation"
            ? conversationRow(item.conversation)
            : workspaceRows(item.workspaceGroup, shown),
        )
      : []
    return collapsed ? rows : [header, ...rows]
  })
}

function conversationRow(conversation: LocalConversation, isIndented = false): HistoryRow {
  // The key is the bare conversation id, by which `useRowInView` finds the row's index; the
  // prefixes on header keys keep them apart from ids.
  return { type: "conversation", key: conversation.id, conversation, isIndented }
}

function workspaceRows(group: WorkspaceGroup, { collapsed, expandedWorkspaces }: Shown): HistoryRow[] {
  const isOpen = collapsed || expandedWorkspaces.includes(group.workspace)
  const header: HistoryRow = { type: "workspace", key: `workspace:${group.workspace}`, group, isOpen }
  // Indentation sets conversations under their workspace header, so it goes when that header does.
  const rows = isOpen ? group.conversations.map((one) => conversationRow(one, !collapsed)) : []
  return collapsed ? rows : [header, ...rows]
}

/** Every conversation that the list shows once all is unfolded: what « Tout sélectionner » means to who reads it. */
export function listedConversations({
  pinnedConversations,
  timelineSections,
}: HistoryGroups): LocalConversation[] {
  const items = timelineSections.flatMap((section) => section.items)
  return [
    ...pinnedConversations,
    ...items.flatMap((item) =>
      item.type === "conversation" ? item.conversation : item.workspaceGroup.conversations,
    ),
  ]
}

/** The list without the item, or with it. */
export function toggled(items: readonly string[], item: string): string[] {
  return items.includes(item) ? items.filter((one) => one !== item) : [...items, item]
}
