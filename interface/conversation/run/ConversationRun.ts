import type { ResponseStreamEvent } from "#interface/foundation/bridge/channelRecords.ts"
import type { TurnOutcome } from "#interface/foundation/conversations/conversationPlatforms.ts"
import type { AnalysisStreamEvent } from "../stream/analysisEvents.ts"
import type { MessageRequest, RunSummary } from "../stream/sseMessagesClient.ts"
import { StreamEventAdapter } from "../stream/StreamEventAdapter.ts"
import { streamErrorText } from "../stream/streamErrorText.ts"

export interface PastMessage {
  role: "user" | "assistant"
  content: string
  createdAt: string
}

/** A tool's result that the agent may go on from once its question is answered. */
type Checkpoint = Pick<AnalysisStreamEvent, "name" | "args" | "result">

/** What stays the same from one turn to the next. */
export interface RunContext {
  conversationId: string
  projectId?: string
  tenantId: "local"
  localFolders: readonly string[]
}

export interface ConversationRunContext extends RunContext, MessageRequest {
  localFolders: readonly string[]
  priorMessages: PastMessage[]
  resumeToolResults?: Checkpoint[]
}

/** Runs one turn to its end. */
export type Orchestrator = (context: ConversationRunContext) => Promise<RunSummary>

interface Turn {
  adapter: StreamEventAdapter
  controller: AbortController
}

/** The turns of one conversation. Several may be in flight; each is stopped by its own id. */
export class ConversationRun {
  readonly #runOrchestrator: Orchestrator
  readonly #context: () => RunContext
  readonly #priorMessages: PastMessage[]
  readonly #stopped = new Set<string>()
  readonly #turns = new Map<string, Turn>()
  #pendingResume: Checkpoint[] = []

  /** The context is read at each turn: the user may have chosen other folders. */
  constructor(orchestrator: Orchestrator, context: () => RunContext, priorMessages: PastMessage[] = []) {
    this.#runOrchestrator = orchestrator
    this.#context = context
    this.#priorMessages = [...priorMessages]
  }

  /** Never rejects: what goes wrong is told to the screens. */
  async send(
    turnId: string,
    message: string,
    emit: (event: ResponseStreamEvent) => void,
    executionMode?: string,
  ): Promise<TurnOutcome> {
    if (this.#stopped.has(turnId)) return { askUserQuestion: null }
    const context = this.#context()
    const adapter = new StreamEventAdapter(context.conversationId, turnId, emit)
    const controller = new AbortController()
    const checkpoints: Checkpoint[] = []
    const resumed = this.#pendingResume
    this.#pendingResume = []
    // The backend keeps a message before it says anything of it but an error.
    let isTaken = false
    let failure: string | undefined

    const onEvent = (event: AnalysisStreamEvent) => {
      if (this.#stopped.has(turnId)) return
      if (event.type === "error") failure = streamErrorText(event.message, event.errorType)
      else isTaken = true
      if (event.type === "tool_checkpoint")
        checkpoints.push({ name: event.name, args: event.args, result: event.result })
      adapter.handle(event)
    }
    const refusal = () => (isTaken ? undefined : failure)

    this.#turns.set(turnId, { adapter, controller })
    try {
      const { messageText, askUserQuestion, terminal } = await this.#runOrchestrator({
        ...context,
        message,
        messageId: turnId,
        executionMode,
        priorMessages: this.getHistory(),
        ...(resumed.length > 0 && { resumeToolResults: resumed }),
        signal: controller.signal,
        onEvent,
      })
      if (refusal() === undefined) this.#remember(message, messageText, askUserQuestion)
      if (askUserQuestion !== null) this.#pendingResume = checkpoints
      if (this.#stopped.has(turnId)) return { askUserQuestion }
      const failed = terminal === "coupure" || failure !== undefined
      adapter.finishIfNeeded(failed ? "error" : askUserQuestion === null ? "normal" : "paused")
      return { askUserQuestion, refusal: refusal() }
    } catch (error) {
      if (this.#stopped.has(turnId)) return { askUserQuestion: null }
      onEvent({ type: "error", message: (error instanceof Error && error.message) || "Erreur inconnue" })
      adapter.finishIfNeeded("error")
      return { askUserQuestion: null, refusal: refusal() }
    } finally {
      this.#turns.delete(turnId)
    }
  }

  /** Stops one turn, even before it is sent, or every turn in flight with "*". */
  stop(target: string): void {
    for (const turnId of target === "*" ? [...this.#turns.keys()] : [target]) {
      this.#stopped.add(turnId)
      const turn = this.#turns.get(turnId)
      turn?.adapter.cancel()
      turn?.controller.abort()
    }
  }

  getHistory(): PastMessage[] {
    return [...this.#priorMessages]
  }

  #remember(message: string, answer: string, question: string | null): void {
    const createdAt = new Date().toISOString()
    const content =
      question && !answer.includes(question) ? [answer, question].filter(Boolean).join("\n\n") : answer
    this.#priorMessages.push(
      { role: "user", content: message, createdAt },
      { role: "assistant", content, createdAt },
    )
  }
}
