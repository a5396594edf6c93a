import {
  isUserText,
  type ForeignMessage,
  type ToolGroupMessage,
  type UiMessage,
} from "../messages/uiMessage.ts"

/** What the tools of an answer tell: one row a turn shows it all. */
export type ToolMessage = ToolGroupMessage | (ForeignMessage & { type: "acp_tool_call" })

export interface ToolSummaryItem {
  type: "tool_summary"
  id: string
  messages: ToolMessage[]
  sourceMessageIds: string[]
  /** When the user asked for this work. */
  askedAt?: number
}

export type DisplayItem = UiMessage | ToolSummaryItem

/** The rows of the list: the messages, with one work card a turn in the place of its first tool. */
export function displayItemsOf(list: readonly UiMessage[]): DisplayItem[] {
  const items: DisplayItem[] = []
  let summary: ToolSummaryItem | undefined
  let askedAt: number | undefined
  for (const message of list) {
    if (message.hidden) continue
    if (isToolMessage(message)) {
      if (!summary) {
        const id = `tool-summary-${message.id}`
        summary = { type: "tool_summary", id, messages: [], sourceMessageIds: [], askedAt }
        items.push(summary)
      }
      summary.messages.push(message)
      summary.sourceMessageIds.push(message.id)
    } else {
      items.push(message)
      if (!isUserText(message)) continue
      summary = undefined
      askedAt = message.createdAt
    }
  }
  return items
}

function isToolMessage(message: UiMessage): message is ToolMessage {
  return message.type === "tool_group" || message.type === "acp_tool_call"
}

/** The work card of the running or last turn; none once the user has written again. */
export function currentRunSummaryId(items: readonly DisplayItem[]): string | undefined {
  const last = items.findLast((item) => item.type === "tool_summary" || isUserText(item))
  return last?.type === "tool_summary" ? last.id : undefined
}

export function sourceIdsOf(item: DisplayItem): readonly string[] {
  return item.type === "tool_summary" ? item.sourceMessageIds : [item.id]
}

export function rowIdOf(item: DisplayItem): string {
  return `message-${sourceIdsOf(item)[0]}`
}
