/*
 * Draws the button that opens the conversation search and owns whether the dialog is open. The
 * dialog is mounted only while open, so each opening starts with an empty query.
 */
import { Search } from "lucide-react"
import { useState } from "react"
import { useTranslation } from "react-i18next"
import { ConversationSearchModal } from "./ConversationSearchModal.tsx"

export interface ConversationSearchButtonProps {
  /** The sider shows icons only. */
  collapsed: boolean
  onConversationSelect(): void
}

/** The sider's entry to the search of past conversations. */
export default function ConversationSearchButton({
  collapsed,
  onConversationSelect,
}: ConversationSearchButtonProps) {
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(false)
  // Also the button's accessible name, which it needs when collapsed because the visible label is
  // gone. The hint is then carried by `data-bulle` in place of `title`, so the two are never set
  // together.
  const tooltip = t("conversation.historySearch.tooltip")
  return (
    <>
      <button
        type="button"
        className="nav-entry"
        aria-label={tooltip}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        data-bulle={collapsed ? tooltip : undefined}
        title={collapsed ? undefined : tooltip}
        onClick={() => setOpen(true)}
      >
        <Search aria-hidden size={18} strokeWidth={1.75} />
        {!collapsed && <span className="nav-entry-label">{t("conversation.historySearch.shortTitle")}</span>}
      </button>
      {isOpen && (
        <ConversationSearchModal close={() => setOpen(false)} onConversationSelect={onConversationSelect} />
      )}
    </>
  )
}
