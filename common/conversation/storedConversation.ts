import type { PlanItem } from "./runEvents.ts"

/** As `/api/moex/conversations/<id>` gives it. Times are ISO 8601 UTC. */
export interface BackendConversation {
  id: string
  title: string
  projectId: string | null
  createdAt: string
  updatedAt: string
}

/** As `/api/moex/conversations?q=…` lists it; without a message, the title alone holds the words. */
export interface ConversationHit {
  id: string
  title: string
  createdAt: string
  /** The first message that holds the words, and its text around them. */
  messageId?: string
  searchSnippet?: string
}

export interface StoredMessage {
  id: string
  role: "user" | "assistant"
  contentText: string
  /** Null for what the user wrote. */
  contentJson: AnswerDetails | null
  /** `streaming` while the run that writes it goes on. */
  mode: AnswerMode | null
  aborted: boolean
  createdAt: string
}

/** How a run ended: `paused` on a question, `aborted` before its end. */
export type AnswerMode = "streaming" | "normal" | "paused" | "aborted" | "error"

/** What a stored answer keeps beside its text. */
export interface AnswerDetails {
  checkpoint: { runId: string }
  toolJournal: ToolEntry[]
  planTravail?: PlanItem[]
  avertissements?: { level: "warning" | "error"; message: string }[]
}

export interface ToolEntry {
  name: string
  titre?: string
  callId?: string
  args?: Record<string, unknown>
  detailAppel?: string
  /** Absent until the call has ended. */
  result?: unknown
  detailResultat?: string
}
