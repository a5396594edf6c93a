/*
 * Draws one message as a row that carries its id, type and side, and chooses the content by type.
 * Text and tips have components of their own, and an unexpected type shows a translated notice.
 * The row is memoized, so it is drawn again only when a prop or the language changes.
 */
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
  /** No text follows it yet: it may still be coming. */
  isLastText: boolean
  highlighted: boolean
}

/** One message of the list. */
export const MessageItem = memo(function MessageItem({ highlighted, ...shown }: MessageItemProps) {
  // `highlighted` concerns the row alone and is not handed to the content.
  const { message } = shown
  const { type, position = "left" } = message
  return (
    <div
      id={rowIdOf(message)}
      className={clsx("message-item", type, position, highlighted && "highlighted")}
      data-testid={`message-${type}-${position}`}
      data-message-type={type}
      data-message-position={position}
    >
      <MessageContent {...shown} />
    </div>
  )
})

function MessageContent({ message, workspace, isLastText }: Omit<MessageItemProps, "highlighted">) {
  const { t } = useTranslation()
  if (message.type === "text")
    return <TextMessage message={message} workspace={workspace} isLast={isLastText} />
  if (message.type === "tips") return <TipsMessage message={message} />
  // Only the content is left out: the row's element, with its id, is still in the page.
  const isSilent = message.type === "tool_group" || FOREIGN_TYPES.includes(message.type)
  return isSilent ? null : t("messages.unknownMessageType", { type: "unknown" })
}
