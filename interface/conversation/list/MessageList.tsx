/*
 * Turns the provider's messages into display items and draws them in a column that renders only
 * the rows near the view. Tool summaries become work cards and the other items message rows. The
 * column hands its handle back through state, from which the reading place and the jumps to a
 * message get their means to scroll.
 */
import clsx from "clsx"
import { ArrowDown } from "lucide-react"
import { useMemo, useState, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import { useAutoPreviewProducedFiles } from "../deliverables/useAutoPreviewProducedFiles.ts"
import { useMessageList } from "../messages/MessageListProvider.tsx"
import { WorkCard } from "../work/WorkCard.tsx"
import {
  currentRunSummaryId,
  displayItemsOf,
  rowIdOf,
  sourceIdsOf,
  type DisplayItem,
} from "./displayItems.ts"
import { ListImages } from "./images/ListImages.tsx"
import { MessageItem } from "./MessageItem.tsx"
import { ReplyOnSelection } from "./ReplyOnSelection.tsx"
import { RowColumn, type RowColumnHandle } from "./column/RowColumn.tsx"
import { useMessageJumps } from "./useMessageJumps.ts"
import { useReadingPlace } from "./column/useReadingPlace.ts"
import "./list.css"

export interface MessageListProps {
  conversationId: string
  /** The conversation's folder, against which older messages name their files. */
  workspace?: string
  /** Shown while there is no message. */
  emptySlot?: ReactNode
}

/** The scrolling column of a conversation; it fills its parent. Placed within the conversation's `MessageListProvider`. */
export function MessageList({ conversationId, workspace, emptySlot }: MessageListProps) {
  const { t } = useTranslation()
  const list = useMessageList()
  const items = useMemo(() => displayItemsOf(list), [list])
  const currentRun = useMemo(() => currentRunSummaryId(items), [items])
  // Compared by identity in `drawRow`, so at most one row is told that it is the last text.
  const lastText = items.findLast(({ type }) => type === "text")
  // State and not a ref: setting it renders again, and the hooks below then receive the mounted
  // column.
  const [column, setColumn] = useState<RowColumnHandle | null>(null)
  const { isFar, goToEnd, goToRow } = useReadingPlace(column, list)
  useAutoPreviewProducedFiles(conversationId, workspace)
  // While there is no column, as in an empty conversation, the jumps are given no way to move. The
  // result is the id of a source message, not of a row.
  const marked = useMessageJumps(conversationId, items, column ? goToRow : undefined)

  // Stands after all the hooks, which must run in the same order whether or not the list is empty.
  if (items.length === 0) return <div className="message-list empty">{emptySlot}</div>
  const drawRow = (item: DisplayItem) => {
    // One item may stand for several messages, so a jump to any of them marks the row that
    // contains it.
    const isMarked = marked !== undefined && sourceIdsOf(item).includes(marked)
    if (item.type !== "tool_summary")
      return (
        <MessageItem
          message={item}
          workspace={workspace}
          isLastText={item === lastText}
          highlighted={isMarked}
        />
      )
    // A work card's row sets its own id and highlight, which `MessageItem` does for the other
    // rows.
    return (
      <div id={rowIdOf(item)} className={clsx("message-item", "tool_summary", isMarked && "highlighted")}>
        <WorkCard
          conversationId={conversationId}
          messages={item.messages}
          askedAt={item.askedAt}
          derniere={item.id === currentRun}
        />
      </div>
    )
  }
  const toEnd = t("messages.scrollToBottom")
  return (
    <ListImages className="message-list">
      <RowColumn
        // Stored messages that come before what was shown open the list anew, on its end.
        key={items[0]!.id}
        ref={setColumn}
        items={items}
        keyOf={keyOf}
        likelyHeight={likelyHeight}
        draw={drawRow}
        label="Messages"
      />
      {isFar && (
        <div className="message-list-end">
          <button type="button" title={toEnd} aria-label={toEnd} onClick={goToEnd}>
            <ArrowDown size={18} aria-hidden />
          </button>
        </div>
      )}
      <ReplyOnSelection />
    </ListImages>
  )
}

/**
 * Must be unique within the list: the column uses it as React key and to remember the height of
 * each row.
 */
const keyOf = (item: DisplayItem) => item.id

/** A line of text has some 75 characters. */
function likelyHeight(item: DisplayItem): number {
  // A text of 150 characters is taken for 60 + 2 × 26 = 112 pixels, an empty one for 60. The guess
  // serves until the row has been measured.
  return item.type === "text" ? 60 + Math.ceil(item.content.content.length / 75) * 26 : 42
}
