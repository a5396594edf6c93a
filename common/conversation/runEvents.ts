/**
 * What a run of the agent tells the page, one record an event of the answer's stream. `metadata`, `complete`, `done` and
 * `error` frame the run; see the stream itself.
 */
export type RunEvent =
  | { type: "step"; step: string; status?: "start" | "done" }
  /** Commentary on the work, from which the page takes its status line. */
  | { type: "narration"; text: string }
  | { type: "token"; text: string }
  | {
      type: "tool_call"
      callId?: string
      name: string
      titre: string
      detail?: string
      args?: Record<string, unknown>
    }
  | { type: "tool_progress"; callId: string; detail: string }
  /** A `summary` that is a JSON object with an `error` tells of a failed call. */
  | { type: "tool_result"; callId?: string; name: string; summary: string; detail?: string; titre?: string }
  /** The run ends on this question; the user's next message answers it. */
  | { type: "ask_user"; question: string; payload: { questions: AskUserQuestion[] } }
  | { type: "todo_update"; todos: PlanItem[] }
  | { type: "cost_estimate"; inputTokens: number; outputTokens: number }
  | { type: "notice"; message: string; scope?: "progress" }

export interface AskUserQuestion {
  id: string
  text: string
  /** None: the user answers in their own words. */
  options: { label: string; value: string }[]
}

export const PLAN_STATUSES = ["pending", "in_progress", "completed", "cancelled", "failed"] as const

export interface PlanItem {
  content: string
  status: (typeof PLAN_STATUSES)[number]
}

/** Marks the result of a question among the tools of a stored answer. */
export const ASK_USER_INTERRUPT = "__ASK_USER_INTERRUPT__"

/** Ends an answer that the user stopped. */
export const STOPPED_ANSWER =
  "Travail arrêté à votre demande. Les étapes encore en cours n’ont pas été achevées."
