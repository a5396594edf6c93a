/*
 * Sends a message over HTTP and turns the event stream that answers it into calls of `onEvent` and
 * a final summary. Bytes go from `readText`, which decodes them and watches for silence, to the
 * parser, which cuts them into events, and then to `readRun`, which holds the state of one run.
 * Two flags steer the end: "finished" means that a missing end is no longer an error, "stopped"
 * that nothing more is read.
 */
import { createParser, type EventSourceMessage } from "eventsource-parser"
import { STREAM_EVENT_TYPES, type AnalysisStreamEvent } from "./analysisEvents.ts"
import { isPassContinuationText } from "./answerNotes.ts"
import { parseJsonObject } from "./plainRecords.ts"

export interface ClientOptions {
  endpoint: string
  getHeaders(): Promise<{ Authorization?: string }>
  fetchFn(url: string, init: { headers: HeadersInit; body: string; signal?: AbortSignal }): Promise<Response>
  /** Called as soon as the run is over; the stream may go on. */
  surRunTermine?: (runId: string) => void
}

export interface MessageRequest {
  conversationId: string
  message: string
  /** The page's name for the message; the backend keeps it under the same one. */
  messageId?: string
  executionMode?: string
  localFolders?: readonly string[]
  signal?: AbortSignal
  onEvent: (event: AnalysisStreamEvent) => void
}

export interface RunSummary {
  runId: string
  messageText: string
  askUserQuestion: string | null
  /** "coupure": the stream closed before the run was over. */
  terminal: "done" | "coupure"
}

/**
 * The longest wait for one piece, not for the whole answer: the count starts again at each read.
 */
const SILENCE_MS = 120_000

const REFUSED =
  "Message non envoyé : la saisie est invalide (trop courte, trop longue ou mal formée). Corrige et réessaie."
const SERVICE_FAILED = "Le service d’analyse a rencontré une erreur."
const CONNECTION_LOST = "La connexion au service d'analyse s'est interrompue. Réessaie."
const INCOMPLETE =
  "La connexion s'est interrompue avant la fin de la réponse. Le texte affiché peut être incomplet : rouvrez la conversation pour lire la réponse enregistrée."

/**
 * Sends one message and reads its answer until the backend closes the stream. It rejects when the request itself fails;
 * what goes wrong later is an `error` event.
 */
export function sseMessagesClient({ endpoint, getHeaders, fetchFn, surRunTermine }: ClientOptions) {
  return async (request: MessageRequest): Promise<RunSummary> => {
    const { conversationId, message, messageId, executionMode, localFolders, signal, onEvent } = request
    const response = await fetchFn(endpoint, {
      headers: { ...(await getHeaders()), accept: "text/event-stream" },
      body: JSON.stringify({
        conversationId,
        message,
        messageId,
        executionMode: executionMode || undefined,
        localFolders,
      }),
      signal,
    })
    if (!response.ok || !response.body) {
      // The body is read and dropped; a failure here must not hide the status thrown below.
      await response.text().catch(() => "")
      // Only 400 and 422 ask the user to correct the message. Any other status gives a text such
      // as `SSE HTTP 503`, and so does a good status without a body.
      throw new Error([400, 422].includes(response.status) ? REFUSED : `SSE HTTP ${response.status}`)
    }

    const run = readRun(onEvent, surRunTermine)
    const parser = createParser({ onEvent: run.read })
    const wasCut = await readText(response.body, parser.feed, run.isStopped)
    // An aborted request is not reported as an error: it returns the summary as it stands, with
    // the text received so far. A stream that breaks after `done` also counts as complete.
    if (!run.isFinished() && !signal?.aborted) {
      if (wasCut) onEvent({ type: "error", message: CONNECTION_LOST, retryable: true })
      onEvent({ type: "error", message: INCOMPLETE, retryable: true })
      return { ...run.summary, terminal: "coupure" }
    }
    return run.summary
  }
}

/** Feeds the text as it comes, letters whole. Answers whether the connection broke or fell silent. */
async function readText(
  body: ReadableStream<Uint8Array>,
  feed: (text: string) => void,
  isStopped: () => boolean,
): Promise<boolean> {
  const reader = body.getReader()
  const decoder = new TextDecoder()
  try {
    // The loop looks at "stopped", not at "finished": after `done` the stream may still bring the
    // metadata or more text.
    while (!isStopped()) {
      // A failed read and a silence both become `undefined`, which the next line reports as a
      // broken connection.
      const chunk = await withinSilence(reader.read()).catch(() => undefined)
      if (!chunk) return true
      if (chunk.done) return false
      // `stream: true` keeps the first bytes of a cut letter until the next piece brings the rest.
      feed(decoder.decode(chunk.value, { stream: true }))
    }
    return false
  } finally {
    // Runs on every way out, since after a silence or an `error` event the stream is still open.
    // Cancelling a broken stream rejects, hence the empty catch.
    reader.cancel().catch(() => {})
  }
}

function withinSilence<Result>(reading: Promise<Result>): Promise<Result> {
  const { promise: silence, reject } = Promise.withResolvers<never>()
  const timer = setTimeout(() => reject(new Error("silence")), SILENCE_MS)
  // Losing the race does not end the read itself; the caller's `cancel` does. Without
  // `clearTimeout`, each piece would leave a two-minute timer behind.
  return Promise.race([reading, silence]).finally(() => clearTimeout(timer))
}

function readRun(onEvent: MessageRequest["onEvent"], surRunTermine: ClientOptions["surRunTermine"]) {
  // `sse` stays as the id when no `done` brings another. `terminal` starts as `done`, and the
  // caller replaces it when the stream was cut.
  const summary: RunSummary = { runId: "sse", messageText: "", askUserQuestion: null, terminal: "done" }
  let finished = false
  let stopped = false

  function readPlain(event: AnalysisStreamEvent): void {
    // The page hears every event first, even a continuation text that the summary leaves out
    // below.
    onEvent(event)
    const { type, text = "", question, runId } = event
    if (type === "token" || type === "message") {
      if (!isPassContinuationText(text)) summary.messageText += text
    } else if (type === "ask_user") summary.askUserQuestion = question ?? null
    else if (type === "done") {
      finished = true
      summary.runId = runId || summary.runId
      // An exception here would go up through the parser and reject the whole request, although
      // the answer has arrived.
      try {
        surRunTermine?.(summary.runId)
      } catch (error) {
        console.error("[conversation] after the run:", error)
      }
    }
  }

  function read({ event, data: text }: EventSourceMessage): void {
    // One piece can hold several events, and the reading loop looks at `stopped` only between
    // pieces. This check drops those that follow an error in the same piece.
    const data = stopped ? undefined : parseJsonObject(text)
    if (!data) return
    const { type, message, retryable, degraded, outcome, assistantMessageId } = data
    if (event === "error") {
      // Also marked as finished, so that the caller does not add the error about an incomplete
      // answer to this one.
      stopped = finished = true
      onEvent({
        type: "error",
        message: typeof message === "string" && message ? message : SERVICE_FAILED,
        errorType: type === "timeout" ? "timeout" : undefined,
        retryable: retryable as boolean | undefined,
      })
    } else if (event === "complete") {
      if (typeof message !== "string") return
      // The full text takes the place of the tokens added so far; tokens that come later are added
      // to it. The run is not over until `done`.
      summary.messageText = message
      onEvent({
        type: "complete",
        message,
        ...(typeof degraded === "boolean" && { degraded }),
        ...(typeof outcome === "string" && { outcome }),
      })
    } else if (event === "metadata") {
      if (typeof assistantMessageId === "string" && assistantMessageId !== "")
        onEvent({ type: "identite_serveur", assistantMessageId })
    } else if (STREAM_EVENT_TYPES.some((known) => known === type))
      readPlain(data as unknown as AnalysisStreamEvent)
  }

  return { read, summary, isFinished: () => finished, isStopped: () => stopped }
}
