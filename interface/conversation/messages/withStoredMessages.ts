import type { ToolItem } from "../stream/toolItems.ts"
import type { ToolGroupMessage, UiMessage } from "./uiMessage.ts"

/**
 * The stored rows of a conversation, then those that only this page knows yet. Of an answer being written, what the page
 * heard goes further than what was stored.
 */
export function withStoredMessages(live: readonly UiMessage[], stored: readonly UiMessage[]): UiMessage[] {
  const heard = Map.groupBy(live, sameRowKey)
  const known = new Set(stored.map(sameRowKey))
  return [
    ...stored.map((row) => further(row, heard.get(sameRowKey(row)) ?? [])),
    ...live.filter((row) => !known.has(sameRowKey(row))),
  ]
}

/** The user's text and the agent's may carry the same name. */
function sameRowKey({ type, position, msg_id }: UiMessage): string {
  return `${type} ${position === "right"} ${msg_id}`
}

function further(stored: UiMessage, heard: UiMessage[]): UiMessage {
  const last = heard.at(-1)
  if (stored.type === "tool_group") return withHeardTools(stored, heard as ToolGroupMessage[])
  if (stored.type !== "text" || last?.type !== "text") return stored
  return last.content.content.length > stored.content.content.length ? last : stored
}

function withHeardTools(stored: ToolGroupMessage, heard: ToolGroupMessage[]): ToolGroupMessage {
  const tools = new Map<string, ToolItem>()
  for (const { content } of [stored, ...heard]) for (const tool of content) tools.set(tool.callId, tool)
  return { ...stored, content: [...tools.values()] }
}
