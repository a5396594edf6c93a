/*
 * Folds incoming messages into a list of rows while a map from row names to positions spares it a
 * search. Tool groups are split up and looked up tool by tool; other messages are looked up by one
 * key, then appended, merged into their row or, for a repeated user text, dropped. List and map
 * are both changed in place and must describe the same rows. Positions stay valid because rows are
 * appended or replaced where they stand; a plan, which moves, makes the map be rebuilt.
 */
import type { ToolItem } from "../stream/toolItems.ts"
import type { IncomingText } from "./transformMessage.ts"
import {
  isUserText,
  type ForeignMessage,
  type TextMessage,
  type ToolGroupMessage,
  type UiMessage,
} from "./uiMessage.ts"

/** Where each row stands, by what a later event names it with: a piece of answer is found without a search. */
export type MessageIndex = Map<string, number>

export function buildMessageIndex(list: readonly UiMessage[]): MessageIndex {
  const index: MessageIndex = new Map()
  list.forEach((message, position) => indexMessage(message, position, index))
  return index
}

/**
 * Folds one event's row into the list, in place, and keeps the index true. Rows that change are replaced, so that the
 * others keep their identity. Answers whether anything changed.
 */
export function mergeStreamMessage(message: UiMessage, list: UiMessage[], index: MessageIndex): boolean {
  if (message.type === "tool_group") return mergeToolGroup(message, list, index)
  const position = index.get(rowKey(message))
  const row = position === undefined ? undefined : list[position]
  if (!row) {
    // The first piece of an answer may already carry the replacement flag. It steers merging and
    // must not end up in the row.
    append(withoutReplacement(message), list, index)
    return true
  }
  // A user text whose key is known is the same message told twice, so the first one stays and
  // false spares the caller a notification.
  if (isUserText(message)) return false
  if (message.type === "plan") {
    // A new plan moves its row to the end: [plan, thinking] becomes [thinking, plan]. The rows
    // behind it shift by one, so their positions are computed again; the map is cleared and
    // refilled because the caller goes on using this same object.
    list.splice(position!, 1)
    list.push({ ...row, ...message, id: row.id })
    index.clear()
    for (const [key, place] of buildMessageIndex(list)) index.set(key, place)
    return true
  }
  list[position!] = mergeRow(row, message)
  return true
}

function append(message: UiMessage, list: UiMessage[], index: MessageIndex): void {
  indexMessage(message, list.length, index)
  list.push(message)
}

function indexMessage(message: UiMessage, position: number, index: MessageIndex): void {
  // A tool group has no key of its own. Several tool keys may point to one position, and a group
  // without tools leaves no entry.
  if (message.type !== "tool_group") index.set(rowKey(message), position)
  else for (const { callId } of message.content) index.set(toolKey(callId), position)
}

function toolKey(callId: string): string {
  return `tool ${callId}`
}

/** The user's message and what the agent says of the same turn may carry one name: they stay apart. */
function rowKey(message: Exclude<UiMessage, ToolGroupMessage>): string {
  const { type, msg_id, content } = message
  switch (type) {
    case "tool_call":
      return `${type} ${String(content.callId)}`
    case "codex_tool_call":
      return `${type} ${String(content.toolCallId)}`
    case "acp_tool_call":
      // Object() turns a missing update into an empty object, so reading toolCallId from it cannot
      // throw.
      return `${type} ${String(Object(content.update).toolCallId)}`
    case "text":
      return `${type} ${message.position} ${msg_id}`
    default:
      return `${type} ${msg_id}`
  }
}

function mergeRow(row: UiMessage, message: Exclude<UiMessage, ToolGroupMessage>): UiMessage {
  switch (message.type) {
    case "text":
      return goOn(row as TextMessage, message.content)
    case "thinking":
      return think(row as ForeignMessage, message.content)
    case "tool_call":
    case "codex_tool_call":
    case "acp_tool_call":
      // The merge is shallow: a later acp `update` replaces the earlier one whole, so a title that
      // it does not repeat is lost.
      return {
        ...(row as ForeignMessage),
        content: { ...(row as ForeignMessage).content, ...message.content },
      }
    default:
      return { ...row, ...message, id: row.id } as UiMessage
  }
}

function goOn(row: TextMessage, { remplace, ...incoming }: IncomingText): TextMessage {
  const content = remplace ? incoming.content : row.content.content + incoming.content
  return { ...row, content: { ...row.content, ...incoming, content } }
}

function think(row: ForeignMessage, { status, duration, subject, content }: Record<string, unknown>) {
  const before = row.content
  // The closing event sets status and duration and leaves the text alone. Other events add their
  // text, "Je " then "lis" giving "Je lis", and an empty subject keeps the earlier one.
  const after =
    status === "done"
      ? { ...before, status, duration }
      : { ...before, content: `${before.content ?? ""}${content ?? ""}`, subject: subject || before.subject }
  return { ...row, content: after }
}

function withoutReplacement(message: UiMessage): UiMessage {
  if (message.type !== "text") return message
  const { remplace: _, ...content } = message.content as IncomingText
  return { ...message, content }
}

/** The agent tells all its tools again at each change: known ones are updated where they stand, the others follow. */
function mergeToolGroup(group: ToolGroupMessage, list: UiMessage[], index: MessageIndex): boolean {
  const unknown: ToolItem[] = []
  let changed = false
  for (const tool of group.content) {
    const position = index.get(toolKey(tool.callId))
    if (position === undefined) {
      unknown.push(tool)
      continue
    }
    const row = list[position] as ToolGroupMessage
    const at = row.content.findIndex(({ callId }) => callId === tool.callId)
    if (isSameTool(row.content[at]!, tool)) continue
    // The row is read from the list again for each tool, so two changes in one group build on each
    // other. Copying row and array leaves the previous list's objects untouched.
    list[position] = { ...row, content: row.content.with(at, { ...row.content[at]!, ...tool }) }
    changed = true
  }
  if (unknown.length > 0) append({ ...group, content: unknown }, list, index)
  return changed || unknown.length > 0
}

function isSameTool(known: ToolItem, told: ToolItem): boolean {
  // Compares just the fields that were told, by identity: an object value rebuilt with equal
  // contents counts as a change.
  return Object.entries(told).every(([field, value]) => known[field as keyof ToolItem] === value)
}
