/*
 * Translates the events of one turn into the text, tool groups, notices, thoughts and errors that
 * screens receive, and closes it with a single `finish`. `handle` picks a case by type; tool
 * changes go into one map, after which the whole group is sent again under the same id. Rows are
 * named after the answer's id, settled by the identity event or by the first row that needs a
 * name, whichever comes first. `cancel` and `finishIfNeeded` share one flag, so the first of them
 * to run ends the turn.
 */
import { ASK_USER_INTERRUPT, STOPPED_ANSWER } from "#common/conversation/runEvents.ts"
import type { ResponseStreamEvent } from "#interface/foundation/bridge/channelRecords.ts"
import type { AnalysisStreamEvent } from "./analysisEvents.ts"
import { isPassContinuationText } from "./answerNotes.ts"
import { noticeMessageId, toolCallId, toolGroupId } from "./answerIds.ts"
import { asPlainObject } from "./plainRecords.ts"
import { pickNarrationSentence } from "./pickNarrationSentence.ts"
import { analysisInProgressLabel, parallelAgentsLabel, toolStepLabel } from "./statusLine.ts"
import { streamErrorText } from "./streamErrorText.ts"
import { toolResultDisplay } from "./toolResultDisplay.ts"
import type { ToolItem } from "./toolItems.ts"
import { cancelOpenItems, normaliseTodoItems, workPlanItem } from "./workPlan.ts"

/**
 * Held without `callId`, which is built from the answer's id when the group is sent.
 */
type Tool = Omit<ToolItem, "callId">

/** Turns what the service says of one turn into what every screen hears. One lives as long as its turn. */
export class StreamEventAdapter {
  readonly #conversationId: string
  readonly #turnId: string
  readonly #emit: (event: ResponseStreamEvent) => void
  /** By the agent's own key, in the order of the calls. */
  readonly #tools = new Map<string, Tool>()
  /**
   * Sets of task ids, so a repeated event counts once; events without an id share the one entry
   * `undefined`.
   */
  readonly #started = new Set<string | undefined>()
  readonly #ended = new Set<string | undefined>()
  /**
   * Counts calls with an id too: one without an id that follows one with an id becomes
   * "sans-id-2".
   */
  #calls = 0
  #questions = 0
  #notices = 0
  #answerId: string | undefined
  #finished = false

  constructor(conversationId: string, turnId: string, emit: (event: ResponseStreamEvent) => void) {
    this.#conversationId = conversationId
    this.#turnId = turnId
    this.#emit = emit
  }

  handle(event: AnalysisStreamEvent): void {
    switch (event.type) {
      case "step":
        // A "thinking" step opens the turn on "start", emits nothing on "done", and shows the
        // default line for any other status.
        if (event.step !== "thinking") this.#think(toolStepLabel(event.step ?? ""))
        else if (event.status === "start") this.#send("start", {})
        else if (event.status !== "done") this.#think()
        return
      case "narration": {
        const sentence = pickNarrationSentence(event.text)
        // When no sentence is readable, nothing is sent and the status line stays as it was.
        if (sentence !== null) this.#think(undefined, sentence)
        return
      }
      case "token":
      case "message":
        if (event.text && !isPassContinuationText(event.text)) this.#say({ content: event.text })
        return
      case "complete":
        if (event.message) this.#say({ content: event.message, remplace: true })
        return
      case "tool_call":
        this.#calls++
        this.#setTool(event.callId || `sans-id-${this.#calls}`, {
          name: event.titre || "Traitement",
          toolName: event.name ?? "",
          description: event.detail,
          args: event.args,
          status: "Executing",
        })
        return
      case "tool_progress": {
        // An empty key is never stored, so a progress without an id finds no tool; unlike a
        // result, it does not fall back on the name.
        const tool = this.#tools.get(event.callId ?? "")
        if (tool?.status === "Executing" && event.detail)
          this.#setTool(event.callId!, { ...tool, description: event.detail })
        return
      }
      case "tool_result":
        this.#endTool(event)
        return
      case "ask_user":
        this.#ask(event)
        return
      case "todo_update":
        this.#setTool("todo", workPlanItem(normaliseTodoItems(event.todos)))
        return
      case "cost_estimate": {
        // A missing count is taken as 0. This "finished" carries the usage only; the turn ends
        // with "finish".
        const totalTokenCount = (event.inputTokens ?? 0) + (event.outputTokens ?? 0)
        this.#send("finished", { usageMetadata: { totalTokenCount } }, { hidden: true })
        return
      }
      case "notice":
        if (event.scope === "progress") this.#think(event.message)
        else this.#send("notice", event.message, { msg_id: noticeMessageId(this.#base(), this.#notices++) })
        return
      case "identite_serveur":
        // Too late once something was shown: its rows keep the name they have.
        this.#answerId ??= event.assistantMessageId
        return
      case "sub_agent_start":
      case "sub_agent_done":
        // An end also counts as a start, so the ended never outnumber the started, even if the
        // start was not received.
        this.#started.add(event.taskId)
        if (event.type === "sub_agent_done") this.#ended.add(event.taskId)
        this.#think(parallelAgentsLabel(this.#started.size, this.#ended.size))
        return
      case "error":
        // Does not end the turn: open tools stay open until `done`, `cancel` or `finishIfNeeded`.
        this.#send("error", streamErrorText(event.message, event.errorType))
        return
      case "done":
        this.finishIfNeeded(event.mode)
    }
  }

  /** The user stopped the turn. */
  cancel(): void {
    if (this.#finished) return
    // Raised before anything is emitted, so a listener that calls back cannot end the turn twice.
    this.#finished = true
    for (const [key, tool] of this.#tools) this.#tools.set(key, canceled(tool))
    if (this.#tools.size > 0) this.#showTools()
    // Shares the answer's row, hence the blank line ahead of it.
    this.#say({ content: `\n\n${STOPPED_ANSWER}` })
    this.#send("finish", { reason: "aborted" })
  }

  /** Ends the turn, unless it has ended: screens hear one `finish` a turn. */
  finishIfNeeded(reason?: string): void {
    if (this.#finished) return
    this.#finished = true
    // Comes before `finish`, so that screens have the tools' last state when the turn ends.
    this.settleOpenTools()
    this.#send("finish", { reason })
  }

  settleOpenTools(): void {
    // `settle` returns the same object when there is nothing to close, so comparing identities
    // tells whether the group must be sent again.
    let changed = false
    for (const [key, tool] of this.#tools) {
      const settled = settle(tool)
      changed ||= settled !== tool
      this.#tools.set(key, settled)
    }
    if (changed) this.#showTools()
  }

  /**
   * Asks twice over: as text under the turn's id, and as a tool waiting in "Confirming" with the
   * payload.
   */
  #ask({ question = "", payload }: AnalysisStreamEvent): void {
    this.#send("content", {
      content: `**❓ Orvel a besoin d'une précision :**\n\n${question}\n\n_Choisis une réponse dans le formulaire ou réponds directement dans le chat._`,
    })
    // Numbers the key so that a second question does not overwrite the first.
    this.#questions++
    this.#setTool(`ask_user#${this.#questions}`, {
      name: "Demande de précision",
      toolName: "ask_user",
      args: { question, ...payload },
      status: "Confirming",
      resultDisplay: { __type: ASK_USER_INTERRUPT, question, payload },
    })
  }

  /** Without a call's id, a result ends the last call of that tool still open. */
  #endTool({ callId, name, summary, detail, titre }: AnalysisStreamEvent): void {
    // An id that no call has is treated like a missing one. A result that matches nothing is
    // dropped.
    const key =
      callId && this.#tools.has(callId)
        ? callId
        : [...this.#tools].findLast(
            ([, { toolName, status }]) => toolName === name && status === "Executing",
          )?.[0]
    const tool = key === undefined ? undefined : this.#tools.get(key)
    // The result's fields override those of the call, but the title changes only if the result
    // brings one.
    if (tool)
      this.#setTool(key!, { ...tool, ...toolResultDisplay(summary, detail), name: titre || tool.name })
  }

  #setTool(key: string, tool: Tool): void {
    this.#tools.set(key, tool)
    this.#showTools()
  }

  #showTools(): void {
    const base = this.#base()
    const items = [...this.#tools].map(([key, tool]) => ({ ...tool, callId: toolCallId(base, key) }))
    this.#send("tool_group", items, { msg_id: toolGroupId(base) })
  }

  #say(content: { content: string; remplace?: true }): void {
    this.#send("content", content, { msg_id: this.#base() })
  }

  /**
   * Does not go through `#base`, so a thought shown early still lets a later identity name the
   * answer.
   */
  #think(subject = analysisInProgressLabel, description = ""): void {
    this.#send("thought", { subject, description }, { hidden: true })
  }

  /** What the answer's rows are named after. */
  #base(): string {
    // The first use fixes the name for good; an identity that comes afterwards has no effect.
    this.#answerId ??= this.#turnId
    return this.#answerId
  }

  #send(type: string, data: unknown, { msg_id = this.#turnId, hidden = false } = {}): void {
    this.#emit({ type, data, msg_id, conversation_id: this.#conversationId, hidden })
  }
}

function canceled(tool: Tool): Tool {
  if (["Confirming", "Executing", "Pending"].includes(tool.status))
    return { ...tool, status: "Canceled", resultDisplay: "Arrêté à votre demande." }
  // A tool that is no longer open may still hold a plan with open items; these are canceled while
  // its own status stays.
  const todos = asPlainObject(tool.resultDisplay)?.todos
  if (tool.toolName !== "manage_tasks" || !Array.isArray(todos)) return tool
  return { ...tool, resultDisplay: { todos: cancelOpenItems(todos) } }
}

function settle(tool: Tool): Tool {
  if (tool.status === "Confirming") return { ...tool, status: "Success" }
  if (tool.status === "Executing")
    return { ...tool, status: "Unavailable", resultDisplay: "Résultat non consigné." }
  return tool
}
