/*
 * Lays out the history: a foldable block of pinned conversations, then the timeline as flat rows
 * in a virtual list. timelineRows turns sections and folders into those rows according to what is
 * folded or expanded, and timelineRow draws each by its type. Pinned and other conversations go
 * through the same conversationRow, so they behave alike. The outer element supplies the scroller,
 * and the keyboard's current row is shared by headers and conversations.
 */
import { useState } from "react"
import { useTranslation } from "react-i18next"
import { useMatch } from "react-router"
import { Virtuoso } from "react-virtuoso"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { useLayout } from "#interface/frame/layout/LayoutContext.ts"
import { useConversationHistoryContext } from "../ConversationHistoryProvider.tsx"
import { useOpenConversation } from "../useOpenConversation.ts"
import { ConversationHistoryItem, type ConversationHistoryItemProps } from "./ConversationHistoryItem.tsx"
import { HistoryHeader } from "./HistoryHeader.tsx"
import { timelineRows, toggled, type HistoryRow } from "./historyRows.ts"
import { PinnedConversations } from "./PinnedConversations.tsx"
import { useExpandedWorkspaces } from "./useExpandedWorkspaces.ts"
import { useListKeys } from "./useListKeys.ts"
import { useRowInView } from "./useRowInView.ts"

/** As `--row` in the style sheet. */
const ROW_HEIGHT = 30

interface HistoryListProps extends Pick<
  ConversationHistoryItemProps,
  "collapsed" | "tooltipEnabled" | "batchMode" | "onToggleChecked" | "onOpenMenu"
> {
  /**
   * Ids ticked in batch mode, not to be confused with the selected prop of a row, which marks the
   * conversation on screen.
   */
  selected: ReadonlySet<string>
  /** The conversation whose menu is open. */
  menuOf: string | undefined
  onSessionClick?(): void
}

/** The pinned conversations, then the others, the last used first; only the rows in sight are drawn. */
export function HistoryList(props: HistoryListProps) {
  const { collapsed, tooltipEnabled, batchMode, onToggleChecked, onOpenMenu } = props
  const { t } = useTranslation()
  const history = useConversationHistoryContext()
  const { pinnedConversations, timelineSections } = history.groupedHistory
  // Outside a layout the context may be missing, which counts as not mobile.
  const isMobile = useLayout()?.isMobile ?? false
  // Undefined on any other route, so that no row is marked as on screen.
  const shownId = useMatch("/conversation/:id")?.params.id
  const openConversation = useOpenConversation()
  // focusedRow is compared with conversation ids, section labels and folder keys alike, so these
  // must stay distinct from one another.
  const { focusedRow, around } = useListKeys()

  // Holds the labels of folded sections, the pinned one included. As they are translated texts, a
  // change of language opens the sections again, and so does a new mount.
  const [folded, setFolded] = useState<readonly string[]>([])
  const { expanded, toggle: toggleWorkspace } = useExpandedWorkspaces(timelineSections)
  const rows = timelineRows(timelineSections, {
    collapsed,
    foldedSections: folded,
    expandedWorkspaces: expanded,
  })
  const { scroller, findScroller, virtuoso } = useRowInView(shownId, rows)

  const conversationRow = (conversation: LocalConversation, isIndented = false) => (
    <ConversationHistoryItem
      conversation={conversation}
      isIndented={isIndented}
      isGenerating={history.isConversationGenerating(conversation.id)}
      hasCompletionUnread={history.hasCompletionUnread(conversation.id)}
      collapsed={collapsed}
      tooltipEnabled={tooltipEnabled}
      batchMode={batchMode}
      checked={props.selected.has(conversation.id)}
      selected={conversation.id === shownId}
      menuVisible={conversation.id === props.menuOf}
      isFocused={conversation.id === focusedRow}
      onToggleChecked={onToggleChecked}
      onConversationClick={(opened) => {
        // Opening comes first; onSessionClick is then told without waiting for anything.
        openConversation(opened)
        props.onSessionClick?.()
      }}
      onOpenMenu={onOpenMenu}
    />
  )
  // The label is at once the title, the key for folding and the name for the keyboard, so two
  // sections with the same label would fold together.
  const section = (label: string) => (
    <HistoryHeader
      row={label}
      label={label}
      isOpen={!folded.includes(label)}
      isFocused={label === focusedRow}
      onToggle={() => setFolded(toggled(folded, label))}
    />
  )
  const timelineRow = (row: HistoryRow) => {
    if (row.type === "conversation") return conversationRow(row.conversation, row.isIndented)
    if (row.type === "section") return section(row.label)
    // The folder's full path is the key for expanding, because two folders may share a display
    // name.
    const { workspace, displayName } = row.group
    return (
      <HistoryHeader
        row={row.key}
        label={displayName}
        path={workspace}
        isOpen={row.isOpen}
        isFocused={row.key === focusedRow}
        onToggle={() => toggleWorkspace(workspace)}
      />
    )
  }

  const pinnedLabel = t("conversation.history.pinnedSection")
  // Reduced to icons, the section header is not drawn and nothing could unfold the block, so the
  // pinned ones then appear even if folded.
  const isPinnedShown = pinnedConversations.length > 0 && (collapsed || !folded.includes(pinnedLabel))
  // Dragging is off in batch mode, when reduced to icons and on mobile.
  const mayDrag = !batchMode && !collapsed && !isMobile
  // The virtual list waits until the scroller is found, because it scrolls inside that element
  // instead of its own. Each row must really be 30 pixels high, as the list computes positions
  // from that; it draws 10 * 30 = 300 pixels beyond the visible part.
  return (
    <div ref={findScroller} role="group" aria-label="Historique des discussions" {...around}>
      {pinnedConversations.length > 0 && !collapsed && section(pinnedLabel)}
      {isPinnedShown && (
        <PinnedConversations conversations={pinnedConversations} mayDrag={mayDrag} row={conversationRow} />
      )}
      {scroller && (
        <Virtuoso
          ref={virtuoso}
          customScrollParent={scroller}
          data={rows}
          computeItemKey={(_, { key }) => key}
          fixedItemHeight={ROW_HEIGHT}
          increaseViewportBy={10 * ROW_HEIGHT}
          itemContent={(_, row) => timelineRow(row)}
        />
      )}
    </div>
  )
}
