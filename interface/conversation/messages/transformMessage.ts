/*
 * Turns one stream event into a row, or into nothing when the event type has none. Texts, notices
 * and tool groups get their own shapes; types listed in FOREIGN_TYPES pass with their data as
 * content. The result may be just a piece of a row: joining it to what is already shown is left to
 * mergeStreamMessage.
 */
import type { ResponseStreamEvent } from "#interface/foundation/bridge/channelRecords.ts"
import { randomHexId } from "#interface/foundation/state/randomText.ts"
import { asPlainObject, type PlainObject } from "../stream/plainRecords.ts"
import type { ToolItem } from "../stream/toolItems.ts"
import { FOREIGN_TYPES, type UiMessage } from "./uiMessage.ts"

/** A text that replaces what its row says, in place of going on from it. */
export interface IncomingText {
  content: string
  remplace?: true
  cronMeta?: unknown
}

/** They tell of the run, and make no row. */
const SILENT_TYPES = new Set([
  "available_commands",
  "start",
  "finish",
  "finished",
  "thought",
  "info",
  "system",
  "acp_model_info",
  "codex_model_info",
  "acp_context_usage",
  "request_trace",
])
const CENTERED_TYPES = new Set(["agent_status", "skill_suggest", "cron_trigger"])

/** The row that an event makes, or adds to. */
export function transformMessage(event: ResponseStreamEvent): UiMessage | undefined {
  const { type, data, msg_id, conversation_id } = event
  // Each event gets a fresh id, which lasts only if it starts a row; on merging, the existing
  // row's id is kept.
  const common = { id: randomHexId(36), msg_id, conversation_id }
  switch (type) {
    case "content":
    case "user_content":
      return {
        ...common,
        type: "text",
        position: type === "content" ? "left" : "right",
        content: incomingText(data),
        ...(event.hidden && { hidden: true }),
      }
    case "error":
    case "notice": {
      const content = { content: data as string, type: type === "error" ? type : ("warning" as const) }
      return { ...common, type: "tips", position: "center", content }
    }
    case "tool_group":
      return { ...common, type, content: data as ToolItem[] }
  }
  // find() instead of a membership test gives the value its narrow type, which the row's type
  // needs.
  const foreign = FOREIGN_TYPES.find((known) => known === type)
  if (foreign)
    return {
      ...common,
      type: foreign,
      position: CENTERED_TYPES.has(foreign) ? "center" : "left",
      content: data as PlainObject,
    }
  // Known silent types end here quietly; an unknown one gives no row either, but leaves a trace in
  // the console.
  if (!SILENT_TYPES.has(type))
    console.warn(
      `[transformMessage] Unsupported message type '${type}'. All non-standard message types should be pre-processed by respective AgentManagers.`,
    )
  return undefined
}

function incomingText(data: unknown): IncomingText {
  const record = asPlainObject(data)
  // Data comes bare or wrapped: "abc" and { content: "abc" } both give { content: "abc" }.
  if (!record || !("content" in record)) return { content: data as string }
  const { content, cronMeta, remplace } = record as unknown as IncomingText
  // Absent fields are left out because goOn spreads this over the row's content, where an
  // undefined cronMeta would erase the one already there.
  return { content, ...(cronMeta !== undefined && { cronMeta }), ...(remplace === true && { remplace }) }
}
