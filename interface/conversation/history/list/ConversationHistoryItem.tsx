/*
 * Draws one conversation as a row in one of two forms: a button that opens it, or in batch mode a
 * checkbox that selects it. Icon and name are built once and put into either form. The row keeps
 * no state of its own: what it shows comes from its props, and each gesture goes back through a
 * callback.
 */
import clsx from "clsx"
import { Ellipsis, LoaderCircle, Pin } from "lucide-react"
import type { MouseEvent } from "react"
import { useTranslation } from "react-i18next"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { ConversationAvatar } from "../../agents/ConversationAvatar.tsx"
import { isPinned } from "../groupHistory.ts"

export interface ConversationHistoryItemProps {
  conversation: LocalConversation
  isIndented?: boolean
  isGenerating: boolean
  /**
   * Not shown while the agent works again, nor in batch mode.
   */
  hasCompletionUnread: boolean
  /**
   * Only the icon remains: the name, the pin and the menu button are left out, and the name moves
   * to aria-label.
   */
  collapsed: boolean
  tooltipEnabled: boolean
  batchMode: boolean
  /**
   * Marks the row as current in batch mode; outside it, selected does.
   */
  checked: boolean
  /** The conversation is on screen. */
  selected: boolean
  /**
   * Keeps the row highlighted and tells assistive technology, through aria-expanded, that its menu
   * is open.
   */
  menuVisible: boolean
  /** The keyboard is on this row. */
  isFocused: boolean
  onToggleChecked(id: string): void
  onConversationClick(conversation: LocalConversation): void
  /**
   * The place is in viewport coordinates: the pointer for a right click, the lower left corner of
   * the button otherwise.
   */
  onOpenMenu(conversation: LocalConversation, place: { x: number; y: number }): void
}

export function ConversationHistoryItem(props: ConversationHistoryItemProps) {
  const { conversation, collapsed, batchMode, checked, selected, menuVisible, isFocused } = props
  const { t } = useTranslation()
  const { id } = conversation
  // An empty name also gets the default, since || is used.
  const name = conversation.name || t("conversation.welcome.newConversation")
  // Only the focused row can be reached with Tab; -1 still lets code give the others the focus.
  // The menu button shares this value, so it is in the Tab order only on that row.
  const tabIndex = isFocused ? 0 : -1
  // In batch mode the avatar stays even while the agent works, so the turning icon never stands
  // beside a checkbox.
  const content = (
    <>
      <span className="history-icon">
        {props.isGenerating && !batchMode ? (
          <LoaderCircle className="frame-turning" size={16} aria-label="Orvel travaille" />
        ) : (
          <ConversationAvatar conversation={conversation} />
        )}
      </span>
      {!collapsed && <span className="history-name">{name}</span>}
    </>
  )

  const openMenuUnderButton = (event: MouseEvent<HTMLElement>) => {
    // currentTarget is the button itself, whereas target could be the icon inside it that was
    // clicked.
    const { left, bottom } = event.currentTarget.getBoundingClientRect()
    props.onOpenMenu(conversation, { x: left, y: bottom })
  }

  // The checkbox sits in a label, so a click on the icon or the name toggles it too. Both forms
  // carry the conversation's id in data-row and are marked data-stop; the menu button has only
  // data-row.
  return (
    <div
      id={`c-${id}`}
      className={clsx(
        "history-row",
        props.isIndented && "history-row-indented",
        (batchMode ? checked : selected) && "history-row-current",
        menuVisible && "history-row-held",
      )}
      onContextMenu={(event) => {
        // Leaves before preventDefault, so in batch mode a right click opens the browser's own
        // menu.
        if (batchMode) return
        event.preventDefault()
        props.onOpenMenu(conversation, { x: event.clientX, y: event.clientY })
      }}
    >
      {batchMode ? (
        <label className="history-open" title={name}>
          <input
            type="checkbox"
            data-stop
            data-row={id}
            tabIndex={tabIndex}
            checked={checked}
            onChange={() => props.onToggleChecked(id)}
          />
          {content}
        </label>
      ) : (
        <button
          type="button"
          className="history-open"
          data-stop
          data-row={id}
          tabIndex={tabIndex}
          aria-current={selected ? "page" : undefined}
          aria-label={collapsed ? name : undefined}
          data-bulle={props.tooltipEnabled ? name : undefined}
          title={collapsed ? undefined : name}
          onClick={() => props.onConversationClick(conversation)}
        >
          {content}
        </button>
      )}
      {!batchMode && (
        <span className="history-marks">
          {isPinned(conversation) && !collapsed && (
            <Pin size={12} aria-label={t("conversation.history.pinned")} />
          )}
          {props.hasCompletionUnread && !props.isGenerating && (
            <span className="history-unread" role="img" aria-label="Nouvelle réponse" />
          )}
        </span>
      )}
      {!batchMode && !collapsed && (
        <button
          type="button"
          className="history-more"
          data-row={id}
          tabIndex={tabIndex}
          aria-label={`Actions sur « ${name} »`}
          aria-haspopup="menu"
          aria-expanded={menuVisible}
          onClick={openMenuUnderButton}
        >
          <Ellipsis aria-hidden size={16} strokeWidth={1.75} />
        </button>
      )}
    </div>
  )
}
