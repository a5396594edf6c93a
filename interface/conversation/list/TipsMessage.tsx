/*
 * Draws a notice as an icon beside its content. Content that parses as JSON is shown as a Markdown
 * block, in full; any other text goes into a block that is folded when higher than 48 pixels.
 */
import { CircleAlert, TriangleAlert } from "lucide-react"
import { MarkdownView } from "#interface/foundation/markdown/MarkdownView.tsx"
import { jsonBlock, parseJsonText } from "../answers/answerContent.ts"
import type { NoticeMessage } from "../messages/uiMessage.ts"
import { ExpandableBlock } from "./ExpandableBlock.tsx"

const SHOWN_HEIGHT = 48

/** What the service says of an answer: a warning, or what went wrong. */
export function TipsMessage({ message: { content } }: { message: NoticeMessage }) {
  const { json, data } = parseJsonText(content.content)
  // Only an error has the `alert` role, which interrupts a screen reader; other notices wait their
  // turn as `status`.
  const Icon = content.type === "error" ? CircleAlert : TriangleAlert
  return (
    <div className={`tips-message ${content.type}`} role={content.type === "error" ? "alert" : "status"}>
      <Icon size={16} aria-hidden />
      {json ? (
        <MarkdownView>{jsonBlock(data)}</MarkdownView>
      ) : (
        <ExpandableBlock maxHeight={SHOWN_HEIGHT} useMask contentClassName="tips-text">
          {content.content}
        </ExpandableBlock>
      )}
    </div>
  )
}
