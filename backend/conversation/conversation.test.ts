/*
 * Runs the conversation API in a test service whose agent follows a named scenario, and compares
 * what the stream tells with what is read back later. The tests open a project and the
 * conversation "conv-1", send messages through `send`, then look at the stored messages, the
 * titles or the search. One test leaves the service aside and drives the event stream alone with
 * fake timers.
 */
import { expect, test, vi } from "vitest"
import { ATTACHED_FILES_HEADER } from "#common/conversation/attachedFiles.ts"
import { startTestService, type TestService } from "#backend/testing/testService.ts"
import { openEventStream } from "./eventStream.ts"

/**
 * `name` is undefined for an event sent without an `event:` line; its kind is then in `data.type`.
 */
interface StreamedEvent {
  name?: string
  // oxlint-disable-next-line typescript/no-explicit-any -- a test names the fields that it expects
  data: any
}

/**
 * The title "Brisal" counts as unnamed for the route, so the conversation is stored with an empty
 * title and its first message can name it. The service is spread into the result, so that it can
 * be passed on to `ensure` and `send`.
 */
async function startConversation(scenario: string, projectName = "Halle") {
  const service = await startTestService({ environment: { ORVEL_AGENT_SCENARIO: scenario } })
  const { id: project } = (await service.call("POST", "/api/moex/projects", { name: projectName })).body
  await ensure(service, { conversationId: "conv-1", title: "Brisal", projectId: project })
  return { ...service, project }
}

function ensure({ call }: TestService, body: object) {
  return call("POST", "/api/moex/conversations/ensure", body)
}

/**
 * `more` is spread last, so a test can replace even the conversation id. The status must be 200
 * for refusals too, since these are told inside the stream.
 */
async function send({ call }: TestService, message: string, more = {}): Promise<StreamedEvent[]> {
  const body = { conversationId: "conv-1", message, ...more }
  const answer = await call("POST", "/api/moex/messages?stream=1", body)
  expect([answer.status, answer.headers.get("content-type")]).toEqual([200, "text/event-stream"])
  // JSON writes a line break as an escape, so an empty line can only end an event. The last event
  // leaves an empty piece behind it, which the filter drops.
  return String(answer.body)
    .split("\n\n")
    .filter(Boolean)
    .map((event) => {
      // The group for the name is optional. A piece of another form, such as the ":" written
      // during a silence, gives null here and fails the test.
      const [, name, data] = /^(?:event: (\w+)\n)?data: (.*)$/.exec(event)!
      return { name, data: JSON.parse(data!) }
    })
}

test("a conversation keeps its project, whatever is asked again; a refused one can be asked again", async () => {
  const service = await startTestService()
  const opening = { conversationId: "conv-1", title: "Brisal" }
  // No project exists yet, hence the 409. Nothing is created by it, so the same id can be opened
  // below.
  const refused = await ensure(service, opening)
  expect([refused.status, refused.body.error]).toEqual([409, "NO_PROJECT"])

  const create = async (name: string) => (await service.call("POST", "/api/moex/projects", { name })).body.id
  const [one, other] = [await create("Halle"), await create("Gymnase")]
  const gone = await ensure(service, { ...opening, projectId: "inconnu" })
  expect([gone.status, gone.body.error]).toEqual([404, expect.stringContaining("n’existe plus")])
  // The first round creates the conversation in `one`. The second asks for `other` and the third
  // for none, and both still get `one`.
  for (const projectId of [one, other, undefined])
    expect((await ensure(service, { ...opening, projectId })).body).toMatchObject({ projectId: one })
  // Once some project exists, a conversation may be opened without any.
  expect((await ensure(service, { conversationId: "conv-2", title: "" })).body.projectId).toBeNull()
})

test("an answer streams, and reads back as it was seen", async () => {
  const service = await startConversation("outils")
  const events = await send(service, "## Analyse les relevés\nsuite", { messageId: "1a2b3c4d" })
  const { assistantMessageId } = events[0]!.data
  expect(events[0]).toMatchObject({ name: "metadata", data: { assistantMessageId: expect.any(String) } })
  expect(events.at(-1)!.data).toEqual({ type: "done", runId: assistantMessageId, mode: "normal" })
  const streamed = events.map(({ data }) => (data.type === "token" ? data.text : "")).join("")
  expect(events.at(-2)).toEqual({ name: "complete", data: { message: streamed } })

  // A limit of 2 keeps the message and its answer, in the order in which they were written.
  const { conversation, messages } = (await service.call("GET", "/api/moex/conversations/conv-1?limit=2"))
    .body
  expect(conversation).toMatchObject({ title: "Analyse les relevés", projectId: service.project })
  expect(messages).toMatchObject([
    { id: "1a2b3c4d", role: "user", contentText: "## Analyse les relevés\nsuite" },
    { id: assistantMessageId, role: "assistant", contentText: streamed, mode: "normal", aborted: false },
  ])
  const { checkpoint, toolJournal } = messages[1].contentJson
  expect(checkpoint.runId).toBe(assistantMessageId)
  // `toMatchObject` also compares the length of arrays, so exactly three tool calls must have been
  // kept.
  expect(toolJournal).toMatchObject([
    { callId: "a", result: "4 passages", detailResultat: "4 passages dans 5 documents" },
    { detailAppel: "CCTP lot 03.docx", result: "3 200 caractères" },
    { detailAppel: "Plan toiture.pdf", result: expect.stringContaining("error") },
  ])

  // The id of the first message is given a second time. The new text must still be stored as a
  // message of its own, and the title set by the first one stays.
  await send(service, "Et ensuite ?", { messageId: "1a2b3c4d" })
  const newest = (await service.call("GET", "/api/moex/conversations/conv-1?limit=2")).body
  expect(newest.messages[0].contentText).toBe("Et ensuite ?")
  expect(newest.conversation.title).toBe("Analyse les relevés")
})

test("a question ends the run, and is found again", async () => {
  const service = await startConversation("question")
  const events = await send(service, "Analyse")
  expect(events.at(-1)!.data.mode).toBe("paused")
  const { question, payload } = events.find(({ data }) => data.type === "ask_user")!.data
  const [, answer] = (await service.call("GET", "/api/moex/conversations/conv-1")).body.messages
  // The question belongs to the stored text but not to the `complete` event, which is the last but
  // one, just before `done`.
  expect(answer.contentText).toContain(question)
  expect(events.at(-2)!.data.message).not.toContain(question)
  const result = { __type: "__ASK_USER_INTERRUPT__", question, payload }
  expect(answer.contentJson.toolJournal).toMatchObject([{ name: "ask_user", callId: "ask_user#1", result }])
})

test("a failure is told by the stream, and what was written stays", async () => {
  const service = await startConversation("erreur")
  const failure = "Le modèle de langage ne répond pas. Réessayez dans un instant."
  // The error is the last event: neither `complete` nor `done` follows it.
  expect((await send(service, "Analyse")).at(-1)).toEqual({
    name: "error",
    data: { message: failure, retryable: true },
  })
  const [, answer] = (await service.call("GET", "/api/moex/conversations/conv-1")).body.messages
  expect(answer).toMatchObject({ mode: "error", contentText: expect.stringContaining("Les relevés") })
  expect(answer.contentJson.avertissements).toEqual([{ level: "error", message: failure }])

  // This conversation was never opened, so the stream holds a single error and no metadata.
  const [refusal, ...others] = await send(service, "Analyse", { conversationId: "jamais vue" })
  expect([refusal!.name, others]).toEqual(["error", []])
  expect(refusal!.data.message).toContain("Envoyez de nouveau")
})

test("a silent answer still breathes", async () => {
  // The timers must be replaced before the stream opens, since it starts its interval at once.
  vi.useFakeTimers()
  const { response, close } = openEventStream()
  const reader = response.body!.getReader()
  // The read waits before the clock moves. Sixty seconds make four breaths of 15 seconds, and one
  // read receives only the first.
  const chunk = reader.read()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(new TextDecoder().decode((await chunk).value)).toBe(":\n\n")
  close()
  vi.useRealTimers()
})

test("past conversations are found without accents, and are deleted with their messages", async () => {
  const service = await startConversation("texte")
  await ensure(service, { conversationId: "conv-2", title: "Engravures", projectId: service.project })
  await send(service, `Œuvre du lot 2\n\n${ATTACHED_FILES_HEADER}\n/plans/rdc.pdf`)
  const search = async (words: string) =>
    (await service.call("GET", `/api/moex/conversations?q=${encodeURIComponent(words)}`)).body
  // "conv-1" is found by the text of its answer and has a snippet; "conv-2" is found by its title
  // alone and has none. The message sent last puts "conv-1" first, though "conv-2" was opened
  // after it.
  expect(await search("ENGRAVURE")).toMatchObject([
    { id: "conv-1", title: "Œuvre du lot 2", searchSnippet: expect.stringContaining("l’engravure côté rue") },
    { id: "conv-2", title: "Engravures" },
  ])
  expect(await search("oeuvre du")).toMatchObject([
    { searchSnippet: expect.stringMatching(/^Œuvre du lot 2/) },
  ])
  // Blank words find nothing, rather than everything.
  expect(await search(" ")).toEqual([])

  expect((await service.call("DELETE", "/api/moex/conversations/conv-1")).status).toBe(200)
  expect((await service.call("DELETE", "/api/moex/conversations/conv-1")).status).toBe(404)
  expect((await service.call("GET", "/api/moex/conversations/conv-1?limit=1")).status).toBe(404)
  expect(await search("oeuvre du")).toEqual([])
})
