import clsx from "clsx"
import { memo } from "react"
import { useTranslation } from "react-i18next"
import { TextMessage } from "../answers/TextMessage.tsx"
import { FOREIGN_TYPES, type UiMessage } from "../messages/uiMessage.ts"
import { rowIdOf } from "./displayItems.ts"
import { TipsMessage } from "./TipsMessage.tsx"

interface MessageItemProps {
  message: UiMessage
  workspace: string | undefined
  highlighted: boolean
}

/** One message of the list. */
export const MessageItem = memo(function MessageItem({ message, workspace, highlighted }: MessageItemProps) {
  const { type, position = "left" } = message
  return (
    <div
      id={rowIdOf(message)}
      className={clsx("message-item", type, position, highlighted && "highlighted")}
      data-testid={`message-${type}-${position}`}
      data-message-type={type}
      data-message-position={position}
    >
      <MessageContent message={message} workspace={workspace} />
    </div>
  )
})

function MessageContent({ message, workspace }: Omit<MessageItemProps, "highlighted">) {
  const { t } = useTranslation()
  if (message.type === "text") return <TextMessage message={message} workspace={workspace} />
  if (message.type === "tips") return <TipsMessage message={message} />
  const isSilent = message.type === "tool_group" || FOREIGN_TYPES.includes(message.type)
  return isSilent ? null : t("messages.unknownMessageType", { type: "unknown" })
}
