/** Every kind of event that the answer's stream may carry; others are left out. */
export const STREAM_EVENT_TYPES = [
  "step",
  "tool_call",
  "tool_result",
  "tool_checkpoint",
  "token",
  "message",
  "ask_user",
  "done",
  "error",
  "notice",
  "identite_serveur",
  "todo_update",
  "progress",
  "cost_estimate",
  "sub_agent_start",
  "sub_agent_done",
  "sub_agent_tool_call",
  "sub_agent_tool_result",
  "sub_agent_text",
  "complete",
  "narration",
  "tool_progress",
] as const

/** One event of the stream. Which fields it has depends on its type, and on the service that sends it. */
export interface AnalysisStreamEvent {
  type: (typeof STREAM_EVENT_TYPES)[number]
  /** `step`: "thinking" opens and closes the turn, another names a phase. */
  step?: string
  status?: string
  /** `token`, `message`, `narration`. */
  text?: string
  /** Tools. */
  callId?: string
  name?: string
  titre?: string
  detail?: string
  args?: unknown
  summary?: string
  result?: unknown
  /** `ask_user`. */
  question?: string
  payload?: Record<string, unknown>
  /** `todo_update`. */
  todos?: unknown
  /** `cost_estimate`. */
  inputTokens?: number
  outputTokens?: number
  /** `done`: how the run ended. */
  runId?: string
  mode?: string
  /** `error`, `notice`, `complete`. */
  message?: string
  errorType?: "timeout"
  retryable?: boolean
  /** `notice`: "progress" for a line that passes. */
  scope?: string
  degraded?: boolean
  outcome?: string
  /** `identite_serveur`: the name under which the service keeps the answer. */
  assistantMessageId?: string
  /** `sub_agent_start`, `sub_agent_done`. */
  taskId?: string
}
