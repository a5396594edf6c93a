import type { ToolItem } from "../stream/toolItems.ts"

interface MessageOf<Type extends string, Content> {
  /** Identity of the row; it stays while the content grows. */
  id: string
  /** The turn or the stored message that the item belongs to. */
  msg_id: string
  conversation_id: string
  type: Type
  content: Content
  /** The agent speaks on the left, the user on the right; notices stand between them. */
  position?: "left" | "right" | "center"
  hidden?: boolean
  /** Milliseconds. */
  createdAt?: number
  /** Set on what was read back from the backend. */
  status?: "finish"
}

export type TextMessage = MessageOf<"text", { content: string; cronMeta?: unknown }>
export type NoticeMessage = MessageOf<"tips", { content: string; type: "error" | "warning" }>
export type ToolGroupMessage = MessageOf<"tool_group", ToolItem[]>

/** What agents of other families say; the in-house agent never does. */
export const FOREIGN_TYPES = [
  "tool_call",
  "codex_tool_call",
  "acp_tool_call",
  "acp_permission",
  "codex_permission",
  "agent_status",
  "skill_suggest",
  "cron_trigger",
  "plan",
  "thinking",
] as const
export type ForeignMessage = MessageOf<(typeof FOREIGN_TYPES)[number], Record<string, unknown>>

/** One row of a conversation. A changed item is a new object; an unchanged one keeps its identity. */
export type UiMessage = TextMessage | NoticeMessage | ToolGroupMessage | ForeignMessage

export function isUserText(message: UiMessage): message is TextMessage {
  return message.type === "text" && message.position === "right"
}
