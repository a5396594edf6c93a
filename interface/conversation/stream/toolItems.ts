import type { PlanItem } from "#common/conversation/runEvents.ts"

export type ToolStatus =
  "Executing" | "Confirming" | "Pending" | "Success" | "Error" | "Canceled" | "Unavailable"

/** A line of the agent's work plan. */
export interface WorkItem {
  description: string
  status: PlanItem["status"]
}

/** One call of a tool, as the work card shows it. */
export interface ToolItem {
  callId: string
  /** What the user reads; `toolName` is the agent's own name for it. */
  name: string
  toolName: string
  description?: string
  args?: unknown
  status: ToolStatus
  /** A text, a question (`__type`, `question`, `payload`) or a work plan (`todos`). */
  resultDisplay?: string | Record<string, unknown>
  /** What a developer would want to read, apart from what everybody reads. */
  detailTechnique?: string
}
