/*
 * Runs the client against made-up responses and checks what it tells the page. Small helpers write
 * the event text, `cut` turns it into a stream of tiny pieces, and `ask` makes one request and
 * gives back the events heard, the final summary and the body that was sent. The cases then cover
 * the ways a stream can end, a silent connection, refused requests and the shape of the body.
 */
import { afterEach, expect, test, vi } from "vitest"
import type { AnalysisStreamEvent } from "./analysisEvents.ts"
import { sseMessagesClient, type MessageRequest } from "./sseMessagesClient.ts"

afterEach(() => void vi.useRealTimers())

/**
 * A text goes in as it stands, so that a case can write data that is not JSON. The blank line at
 * the end closes the event.
 */
function event(data: unknown, name?: string): string {
  return `${name ? `event: ${name}\n` : ""}data: ${typeof data === "string" ? data : JSON.stringify(data)}\n\n`
}

const token = (text: string) => event({ type: "token", text })
const done = event({ type: "done", runId: "r", mode: "normal" })

/** Bytes three by three: letters, fields and events come cut. */
function cut(text: string): ReadableStream<Uint8Array> {
  const bytes = new TextEncoder().encode(text)
  let sent = 0
  return new ReadableStream({
    pull(controller) {
      if (sent >= bytes.length) return controller.close()
      // `subarray` stops at the end of the bytes, so the last piece may be shorter than three.
      controller.enqueue(bytes.subarray(sent, (sent += 3)))
    },
  })
}

/**
 * `request` is spread last, so a case can replace any of the default fields.
 */
async function ask(body: BodyInit | null, request: Partial<MessageRequest> = {}, status = 200) {
  const events: AnalysisStreamEvent[] = []
  const fetchFn = vi.fn(async (_url: string, _init: { body: string }) => new Response(body, { status }))
  const run = sseMessagesClient({ endpoint: "/messages", getHeaders: async () => ({}), fetchFn })
  const onEvent = (heard: AnalysisStreamEvent) => void events.push(heard)
  const summary = await run({ conversationId: "c", message: "Analyse", onEvent, ...request })
  return { events, summary, sent: JSON.parse(fetchFn.mock.calls[0]![1].body) as object }
}

test("letters cut between two pieces are read whole, and what is not an event is left out", async () => {
  // `[DONE]` and `{` do not parse, `[1]` and `null` parse to something without fields, and the
  // last one is a record of an unknown type.
  const noise = ["[DONE]", "", "[1]", "null", "{", { type: "inconnu" }].map((data) => event(data)).join("")
  const { events, summary } = await ask(cut(token("Étanchéité — ") + noise + token("15 cm ✅") + done))
  expect(summary).toEqual({
    runId: "r",
    messageText: "Étanchéité — 15 cm ✅",
    askUserQuestion: null,
    terminal: "done",
  })
  expect(events.map(({ type }) => type)).toEqual(["token", "token", "done"])
})

// In order: a stream that closes without `done` gives one error; an `error` event stops the
// reading, so the `b` after it is lost; `complete` replaces `a` with `A` and the next token makes
// `Ab`; a token after `done` still counts.
test.each([
  {
    stream: token("a"),
    terminal: "coupure",
    text: "a",
    last: /^La connexion s'est interrompue avant la fin/,
  },
  {
    stream: event({ message: "Trop long." }, "error") + token("b") + done,
    terminal: "done",
    text: "",
    last: /^Trop long\.$/,
  },
  {
    stream: token("a") + event({ message: "A" }, "complete") + token("b") + done,
    terminal: "done",
    text: "Ab",
    last: undefined,
  },
  {
    stream: done + event({ assistantMessageId: "" }, "metadata") + token("tard"),
    terminal: "done",
    text: "tard",
    last: undefined,
  },
])("$stream ends in $terminal", async ({ stream, terminal, text, last }) => {
  const { events, summary } = await ask(cut(stream))
  expect(summary).toMatchObject({ terminal, messageText: text })
  const errors = events.filter(({ type }) => type === "error")
  expect(errors.map(({ message }) => message)).toEqual(last ? [expect.stringMatching(last)] : [])
})

test("two minutes of silence break the connection, unless the run is over", async () => {
  vi.useFakeTimers()
  const silentAfter = (text: string) =>
    new ReadableStream({ start: (controller) => controller.enqueue(new TextEncoder().encode(text)) })
  // Both requests start before the clock moves, so one advance covers the silence of each. Neither
  // stream ever closes.
  const [broken, finished] = [ask(silentAfter(token("a"))), ask(silentAfter(token("a") + done))]
  await vi.advanceTimersByTimeAsync(120_000)
  // The first error tells of the lost connection, the second of the incomplete answer.
  expect((await broken).events.map(({ type }) => type)).toEqual(["token", "error", "error"])
  expect((await finished).events.map(({ type }) => type)).toEqual(["token", "done"])
})

test.each([
  { status: 422, text: /^Message non envoyé/ },
  { status: 503, text: /^SSE HTTP 503$/ },
])("a request refused with $status rejects", async ({ status, text }) => {
  await expect(ask("", {}, status)).rejects.toThrow(text)
})

test("an empty mode is not sent, an empty list of folders is", async () => {
  expect((await ask(done, { executionMode: "", localFolders: [] })).sent).toEqual({
    conversationId: "c",
    message: "Analyse",
    localFolders: [],
  })
})
