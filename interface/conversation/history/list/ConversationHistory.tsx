/*
 * Draws the history panel and joins its parts: the grouped list from the provider, the choice of
 * several conversations, the menu of one conversation and the actions behind it. The list reports
 * clicks and menu requests upwards; the menu's choice then runs the action of the same name on the
 * conversation it was opened for. Batch mode belongs to the parent, which this component can only
 * ask to change it.
 */
import clsx from "clsx"
import { useState } from "react"
import { useTranslation } from "react-i18next"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { useConversationHistoryContext } from "../ConversationHistoryProvider.tsx"
import { isPinned } from "../groupHistory.ts"
import { ConversationMenu } from "./ConversationMenu.tsx"
import { HistoryList } from "./HistoryList.tsx"
import { listedConversations } from "./historyRows.ts"
import { HistorySelection } from "./HistorySelection.tsx"
import { useHistoryActions } from "./useHistoryActions.tsx"
import { useHistorySelection } from "./useHistorySelection.ts"
import "./history.css"

export interface ConversationHistoryProps {
  /** Reduced to icons. */
  collapsed?: boolean
  /** Names what is reduced to an icon. */
  tooltipEnabled?: boolean
  /** Several conversations are being chosen. */
  batchMode?: boolean
  /**
   * Without this callback the selection bar is not drawn, and Escape changes nothing.
   */
  onBatchModeChange?(batchMode: boolean): void
  /** A conversation was opened. */
  onSessionClick?(): void
}

/** The conversations of the `ConversationHistoryProvider` around it, with all that can be done with them. */
export default function ConversationHistory(props: ConversationHistoryProps) {
  const { collapsed = false, tooltipEnabled = false, batchMode = false, onBatchModeChange } = props
  const { t } = useTranslation()
  const { isRead, groupedHistory } = useConversationHistoryContext()
  // Being empty means two things: before the first reading has ended a waiting text is shown,
  // afterwards the text for no history. Reduced to icons, neither appears.
  const listed = listedConversations(groupedHistory)
  const selection = useHistorySelection(batchMode, listed)
  // Its methods are looked up by the gesture's name, so each ConversationGesture needs one here.
  // The windows it returns are drawn at the end of the panel.
  const actions = useHistoryActions()
  // Undefined while no menu is open. The place is in viewport coordinates, as the rows measure it.
  const [menu, setMenu] = useState<{ conversation: LocalConversation; place: { x: number; y: number } }>()

  const deleteSelected = async () => {
    // Batch mode ends only if deleteAll reports success; otherwise it stays on.
    if (await actions.deleteAll([...selection.selected])) onBatchModeChange?.(false)
  }

  return (
    <div
      className="history"
      onKeyDown={({ key }) => {
        // Key presses bubble up from the rows, so Escape works wherever the focus is in the panel.
        if (key === "Escape" && batchMode) onBatchModeChange?.(false)
      }}
    >
      {listed.length === 0 && !collapsed && (
        <p role="status" className={clsx("history-empty", !isRead && "frame-wait")}>
          {isRead ? t("conversation.history.noHistory") : "Chargement des discussions…"}
        </p>
      )}
      {listed.length > 0 && !collapsed && onBatchModeChange && (
        <HistorySelection
          batchMode={batchMode}
          count={selection.selected.size}
          allSelected={selection.allSelected}
          onBatchModeChange={onBatchModeChange}
          onToggleAll={selection.toggleAll}
          onDelete={() => void deleteSelected()}
        />
      )}
      {listed.length > 0 && (
        <HistoryList
          collapsed={collapsed}
          tooltipEnabled={tooltipEnabled}
          batchMode={batchMode}
          selected={selection.selected}
          menuOf={menu?.conversation.id}
          onToggleChecked={selection.toggle}
          onOpenMenu={(conversation, place) => setMenu({ conversation, place })}
          onSessionClick={props.onSessionClick}
        />
      )}
      {menu && (
        <ConversationMenu
          place={menu.place}
          isPinned={isPinned(menu.conversation)}
          choose={(gesture) => void actions[gesture](menu.conversation)}
          close={() => setMenu(undefined)}
        />
      )}
      {actions.windows}
    </div>
  )
}
