import { Dropdown, type MenuProps } from "antd"
import { Pencil, Pin, PinOff, Trash2 } from "lucide-react"
import { useRef } from "react"
import { useTranslation } from "react-i18next"
import { useFocusReturn } from "#interface/foundation/kit/overlays/useFocusReturn.ts"

export type ConversationGesture = "pin" | "rename" | "delete"

interface ConversationMenuProps {
  place: { x: number; y: number }
  isPinned: boolean
  /** Called once the menu is closed. */
  choose(gesture: ConversationGesture): void
  close(): void
}

/** What can be done with one conversation. Drawn only while it is open. */
export function ConversationMenu({ place, isPinned, choose, close }: ConversationMenuProps) {
  const { t } = useTranslation()
  const anchor = useRef<HTMLSpanElement>(null)
  useFocusReturn(anchor)
  const PinIcon = isPinned ? PinOff : Pin
  const items: MenuProps["items"] = [
    {
      key: "pin",
      icon: <PinIcon size={15} />,
      label: t(isPinned ? "conversation.history.unpin" : "conversation.history.pin"),
    },
    { key: "rename", icon: <Pencil size={15} />, label: t("conversation.history.rename") },
    {
      key: "delete",
      icon: <Trash2 size={15} />,
      label: t("conversation.history.deleteTitle"),
      danger: true,
    },
  ]
  return (
    <Dropdown
      open
      autoFocus
      trigger={["click"]}
      placement="bottomLeft"
      menu={{
        items,
        onClick({ key, domEvent }) {
          // The Enter key would go on to press the button that the closing menu gives the focus back to.
          domEvent.preventDefault()
          setTimeout(() => choose(key as ConversationGesture))
        },
      }}
      onOpenChange={(open) => open || close()}
    >
      <span ref={anchor} className="history-menu-place" style={{ left: place.x, top: place.y }} />
    </Dropdown>
  )
}
