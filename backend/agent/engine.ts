import type { ExecutionMode } from "#common/conversation/executionModes.ts"
import type { RunEvent } from "#common/conversation/runEvents.ts"
import type { Draft } from "#backend/deliverables/draft.ts"
import type { ProjectDocuments } from "./documents/projectDocuments.ts"

/** One message to answer, with all that may serve the answer. */
export interface Turn {
  message: string
  /** What was said before, the oldest first. */
  history: { role: "user" | "assistant"; text: string }[]
  mode: ExecutionMode
  project: { name: string; address: string | null; phase: string | null } | null
  documents: ProjectDocuments
  /** Keeps a document for the project. Absent where there is no project, or nothing may be added to it. */
  publish?(draft: Draft): Promise<void>
  /** The user left or stopped the answer: whatever is awaited must end with it. */
  signal: AbortSignal
}

/** What answers: it tells its work as it goes, and rejects with an `AgentFailure` when it cannot go on. */
export type Engine = (turn: Turn, tell: Tell) => Promise<void>

export type Tell = (event: RunEvent) => void

/** Its sentence is shown to the user as it stands. */
export class AgentFailure extends Error {
  readonly isRetryable: boolean

  constructor(sentence: string, { isRetryable = true } = {}) {
    super(sentence)
    this.name = "AgentFailure"
    this.isRetryable = isRetryable
  }
}

/** What a scenario throws in place of a connection that breaks: the page hears nothing more. */
export class BrokenConnection extends Error {}
