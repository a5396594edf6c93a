/*
 * Runs the agent on one question and stores the answer while it grows. Each event passes through
 * `tell`, which adds it to the answer, hands it to the listener and saves at intervals; a last
 * save sets the final mode. The run stops when the listener's signal aborts or when a save finds
 * the record gone, so that record must exist before the start.
 */
import type { RunEvent } from "#common/conversation/runEvents.ts"
import type { AnswerMode } from "#common/conversation/storedConversation.ts"
import { chooseEngine } from "#backend/agent/chooseEngine.ts"
import { AgentFailure, BrokenConnection } from "#backend/agent/engine.ts"
import type { Question, Surroundings } from "./answerMessage.ts"
import { messages } from "./conversationTables.ts"
import { prepareTurn } from "./prepareTurn.ts"
import { type Answer, recordEvent } from "./recordEvent.ts"

export interface Listener {
  tell(event: RunEvent): void
  /** Aborted to stop the answer. */
  signal: AbortSignal
}

export interface Outcome {
  mode: Exclude<AnswerMode, "streaming">
  /** What was said, without the question that may end it. */
  text: string
  /** Why it ended on an error. */
  failure?: AgentFailure
}

/** What a sudden end of the application may lose of an answer. */
const SAVE_EVERY_MS = 1_000
const UNEXPLAINED = "La réponse s’est interrompue. Ce qui est écrit est conservé : relancez la demande."

/** Lets the agent answer, and keeps the answer as it grows. */
export async function writeAnswer(
  surroundings: Surroundings,
  question: Question,
  answerId: string,
  listener: Listener,
): Promise<Outcome> {
  const { records, environment, fetch, now } = surroundings
  const deleted = new AbortController()
  const signal = AbortSignal.any([listener.signal, deleted.signal])
  let answer: Answer = { contentText: "", contentJson: { checkpoint: { runId: answerId }, toolJournal: [] } }
  // Holds the tokens alone, while `recordEvent` also adds a question to `contentText`.
  let text = ""
  let savedAt = now().getTime()

  // A missing record means that the answer was deleted meanwhile: the run is stopped rather than
  // the record written again.
  const save = (mode: AnswerMode) => {
    savedAt = now().getTime()
    if (records.find(messages, answerId)) records.update(messages, answerId, { ...answer, mode })
    else deleted.abort()
  }
  const tell = (event: RunEvent) => {
    // Whatever the engine still tells after a stop is dropped, so the kept text ends there.
    if (signal.aborted) return
    answer = recordEvent(answer, event)
    if (event.type === "token") text += event.text
    listener.tell(event)
    // Checked only when an event comes: after a save at 0 ms, events at 400 and 900 wait, and one
    // at 1,050 saves all three.
    if (now().getTime() - savedAt >= SAVE_EVERY_MS) save("streaming")
  }

  let outcome: Outcome
  try {
    const turn = prepareTurn(surroundings, question, answerId, signal)
    const engine = await chooseEngine(environment, fetch, turn.message)
    await engine(turn, tell)
    // An engine may return quietly once stopped; without this line the answer would pass for a
    // complete one.
    signal.throwIfAborted()
    const hasAsked = answer.contentJson.toolJournal.some(({ name }) => name === "ask_user")
    outcome = { mode: hasAsked ? "paused" : "normal", text }
  } catch (error) {
    // A stop wins over whatever error it caused. A broken connection also counts as aborted, so
    // neither leaves a failure.
    outcome =
      signal.aborted || error instanceof BrokenConnection
        ? { mode: "aborted", text }
        : { mode: "error", text, failure: explain(error) }
  }
  // Stored as a notice, so that the error shows again when the conversation is reopened.
  if (outcome.failure) {
    const notices = answer.contentJson.avertissements ?? []
    const notice = { level: "error" as const, message: outcome.failure.message }
    answer = { ...answer, contentJson: { ...answer.contentJson, avertissements: [...notices, notice] } }
  }
  // Needed however recent the last save: it writes the remaining text and replaces "streaming",
  // which would otherwise read as a cut answer.
  save(outcome.mode)
  return outcome
}

/**
 * An unexpected error goes to the log, and the page gets a general message instead of its details.
 */
function explain(error: unknown): AgentFailure {
  if (error instanceof AgentFailure) return error
  console.error("[agent]", error)
  return new AgentFailure(UNEXPLAINED)
}
