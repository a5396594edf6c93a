/*
 * Runs the page's conversation code against the real service within one process: startTestPage
 * stubs the browser globals and turns fetch into direct calls of the service. The tests send
 * commands to an agent that plays a named scenario, then compare the live rows of the page with
 * the rows read back from the service. The globals have to be in place before the providers are
 * installed and the conversation is created.
 */
import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, onTestFinished, test, vi } from "vitest"
import { families } from "#backend/families.ts"
import type { Method } from "#backend/http/route.ts"
import { startService } from "#backend/startService.ts"
import { conversation, ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { installChannelProviders } from "#interface/foundation/bridge/providers/installChannelProviders.ts"
import { deliveriesOf } from "#interface/foundation/conversations/deliveryStore.ts"
import {
  type LocalConversation,
  saveLocalConversations,
} from "#interface/foundation/conversations/localConversations.ts"
import { isRunning } from "#interface/foundation/conversations/runState.ts"
import { setWorkingFolders } from "#interface/foundation/conversations/workingFolders.ts"
import { setActiveProject } from "#interface/foundation/projects/activeProject.ts"
import { runDeliveryOf } from "./delivery/useRunDelivery.ts"
import { changeDraft, draftOf } from "./drafts/draft.ts"
import { loadBackendConversation } from "./history/loadBackendConversation.ts"
import { searchConversationsProvider } from "./history/searchConversationsProvider.ts"
import { holdMessages, messagesOf } from "./messages/conversationMessages.ts"
import { pendingAskUserQuestions } from "./messages/pendingAskUserQuestions.ts"
import type { TextMessage, UiMessage } from "./messages/uiMessage.ts"
import { leaveFirstMessage, sendFirstMessage } from "./run/firstMessage.ts"
import { sendCommand } from "./run/sendCommand.ts"
import { memoryStorage } from "./testing/memoryStorage.ts"

const analyse = { input: "Analyse le lot 4", files: [] }

async function readBack(conversationId: string): Promise<UiMessage[]> {
  const rows = await ipcBridge.database.getConversationMessages.invoke({ conversation_id: conversationId })
  return rows as UiMessage[]
}

/**
 * Text and tips rows are given by their words, other rows by their type, so a whole conversation
 * compares as a short list.
 */
function texts(conversationId: string): unknown[] {
  return messagesOf(conversationId)
    .get()
    .map(({ type, content }) => (type === "text" || type === "tips" ? content.content : type))
}

test("who leaves during an answer and comes back finds it whole, on the rows of the stored one", async () => {
  const { record } = await startTestPage("outils")
  const leave = holdMessages(record.id)
  const turn = sendCommand(record.id, analyse)
  // Waiting for the tool row makes sure that the page leaves in the middle of the answer, neither
  // before it starts nor after it ends.
  await vi.waitFor(() => expect(texts(record.id)).toEqual(["Analyse le lot 4", "tool_group"]))
  leave()
  // Nobody holds the messages during this pause, while the turn goes on.
  await new Promise((resolve) => setTimeout(resolve, 400))
  const release = holdMessages(record.id)
  // The stored rows are loaded while the turn has not been awaited yet, so they have to join with
  // whatever still arrives live.
  messagesOf(record.id).hydrate(await readBack(record.id))
  await turn

  const stored = await readBack(record.id)
  // The last words may reach the page's rows after the turn itself has ended, hence the wait
  // instead of a direct check.
  await vi.waitFor(() =>
    expect(texts(record.id).at(-1)).toEqual((stored.at(-1)!.content as TextMessage["content"]).content),
  )
  // Loading the finished answer over the live one must add nothing: a doubled, missing or
  // misplaced row would show in the pairs compared below.
  messagesOf(record.id).hydrate(stored)
  const rows = messagesOf(record.id).get()
  expect(rows.map(({ type, msg_id }) => [type, msg_id])).toEqual(
    stored.map(({ type, msg_id }) => [type, msg_id]),
  )
  // Row 0 is the user's message, row 1 the group of tools.
  expect(rows[1]!.content).toMatchObject([
    { description: "Lecture des nouveaux documents : 2 sur 5", status: "Success" },
    { description: "CCTP lot 03.docx", status: "Success" },
    { description: "Plan toiture.pdf", status: "Error" },
  ])
  release()
})

test("a question waits for the user's next words, live as read back", async () => {
  const { record } = await startTestPage("question")
  const release = holdMessages(record.id)
  await sendCommand(record.id, analyse)
  // The same expectation serves the live rows and the stored ones, so the question keeps its key
  // and content after a reload.
  const asked = { key: expect.stringMatching(/ask_user#1$/), questions: [{ id: "lot" }] }
  await vi.waitFor(() => expect(pendingAskUserQuestions(messagesOf(record.id).get())).toMatchObject(asked))
  expect(pendingAskUserQuestions(await readBack(record.id))).toMatchObject(asked)
  const answer = sendCommand(record.id, { input: "Lot 03", files: [] })
  // Checked before the answer is awaited: sending the words is enough to settle the question.
  expect(pendingAskUserQuestions(messagesOf(record.id).get())).toBeUndefined()
  await answer
  release()
})

test("a run is stopped whatever folder was chosen meanwhile, and says so once", async () => {
  const { record } = await startTestPage("long")
  const release = holdMessages(record.id)
  const ends: unknown[] = []
  // Collects the data of each finish event, so that a run announced as ended twice would give two
  // entries.
  const stopListening = conversation.responseStream.on(
    ({ type, data }) => type === "finish" && ends.push(data),
  )
  const turn = sendCommand(record.id, analyse)
  // Two rows mean that the answer has begun beside the user's message, so there is a run to stop.
  await vi.waitFor(() => expect(texts(record.id)).toHaveLength(2))
  // The folders change during the run; stopping must still reach it through the conversation's id
  // alone.
  setWorkingFolders(["/chantier"])
  expect(isRunning(record.id)).toBe(true)
  await conversation.stopStream.invoke({ conversation_id: record.id })
  await turn
  expect([isRunning(record.id), ends]).toEqual([false, [{ reason: "aborted" }]])
  await vi.waitFor(() => expect(texts(record.id)[1]).toMatch(/Travail arrêté à votre demande/))
  stopListening()
  release()
})

test("a first message that the backend does not take comes back to the box, before what was typed since", async () => {
  const { record, call } = await startTestPage("texte")
  const release = holdMessages(record.id)
  // With its project deleted, the conversation can no longer have a message accepted by the
  // backend.
  await call("DELETE", `/api/moex/projects/${record.extra.orvelProjectId}`)

  leaveFirstMessage(record.id, { input: "Compare", files: ["/plans/rdc.pdf"] })
  const sending = sendFirstMessage(record.id)
  // A second call while the first is pending must not send the message twice, which the single row
  // below confirms.
  void sendFirstMessage(record.id)
  expect(texts(record.id)).toHaveLength(1)
  // Typed while the message is on its way. The returned message goes in front with a blank line
  // between, and its file comes back too.
  changeDraft(record.id, () => ({ content: "Et ensuite ?" }))
  await sending
  expect(draftOf(record.id)).toMatchObject({
    content: "Compare\n\nEt ensuite ?",
    uploadFile: ["/plans/rdc.pdf"],
  })
  // The user's row is taken away again, and only the explanation that names the project remains.
  await vi.waitFor(() => expect(texts(record.id)).toEqual([expect.stringMatching(/projet/)]))
  release()
})

test("what a run produced goes to the user's folder", async () => {
  const { record } = await startTestPage("document")
  // As after a start: the project's folders are closed until they are read.
  const synchroniser = vi.fn(async () => [])
  // Succeeds only after the folders have been synchronised, so a delivery tried without that step
  // would never reach "fini".
  const livrer = vi.fn(async () =>
    synchroniser.mock.calls.length > 0
      ? { etat: "livre", chemin: "/chantier/note.docx" }
      : { etat: "echec", raison: "projet non synchronisé" },
  )
  // Has to follow startTestPage, which puts a new window in place.
  Object.assign(window, { orvelDesktop: { livraison: { livrer }, apercu: { synchroniser } } })
  await sendCommand(record.id, analyse)
  const projectId = record.extra.orvelProjectId!
  await vi.waitFor(() => expect(runDeliveryOf(projectId, record.id)).toBe("fini"))
  expect(livrer.mock.calls).toEqual([[{ projectId, deliverableId: expect.any(String), jetonAuth: "" }]])
  expect(deliveriesOf({ projectId, conversationId: record.id })).toMatchObject([
    { etat: { phase: "livre", chemin: "/chantier/note.docx" } },
  ])
})

test("a conversation that this page forgot is found by its words, and loaded again", async () => {
  const { record } = await startTestPage("document")
  await sendCommand(record.id, { input: "Relevés de la terrasse nord", files: [] })
  // Emptying the page's own list leaves the backend as the only source for the search.
  saveLocalConversations({})
  // Values out of range are brought back into it: page -1 is answered as 0 and a size of 0 as 1.
  const answer = await searchConversationsProvider({ keyword: " terrasse ", page: -1, pageSize: 0 })
  expect(answer).toMatchObject({ total: 1, page: 0, pageSize: 1, hasMore: false })
  expect(answer.items[0]).toMatchObject({
    conversation: { id: record.id, name: "Relevés de la terrasse nord" },
    messageId: (await readBack(record.id))[0]!.id,
    previewText: expect.stringContaining("terrasse"),
  })
  expect(await loadBackendConversation(record.id)).toMatchObject({
    name: "Relevés de la terrasse nord",
    extra: { orvelProjectId: record.extra.orvelProjectId },
  })
  // An unknown id gives null, while a failing server, further down, makes the loading reject.
  expect(await loadBackendConversation("inconnue")).toBeNull()

  saveLocalConversations({ [record.id]: record })
  // With the server failing, the search falls back on the conversations kept by the page; a hit on
  // a title has no message, so its id is built from the conversation's.
  vi.stubGlobal("fetch", async () => new Response(null, { status: 500 }))
  const local = await searchConversationsProvider({ keyword: "NOUVELLE" })
  expect(local.items.map(({ messageId }) => messageId)).toEqual([`${record.id}::title`])
  await expect(loadBackendConversation("a")).rejects.toThrow("Impossible de charger")
  // A keyword of blanks finds nothing, rather than everything.
  expect((await searchConversationsProvider({ keyword: " " })).total).toBe(0)
})

interface TestPage {
  /** In a project of its own. */
  record: LocalConversation
  call(method: Method, path: string, body?: unknown): Promise<Response>
}

/** A page without a screen over the real service, whose agent plays a scenario. */
async function startTestPage(scenario: string): Promise<TestPage> {
  // The methods are bound because an EventTarget method called on the plain window object would
  // throw.
  const events = new EventTarget()
  vi.stubGlobal("window", {
    localStorage: memoryStorage(),
    sessionStorage: memoryStorage(),
    addEventListener: events.addEventListener.bind(events),
    removeEventListener: events.removeEventListener.bind(events),
    dispatchEvent: events.dispatchEvent.bind(events),
  })
  // Frames become 5 ms timers, so clearTimeout can cancel them by the same handle.
  vi.stubGlobal("requestAnimationFrame", (run: () => void) => setTimeout(run, 5))
  vi.stubGlobal("cancelAnimationFrame", clearTimeout)

  const folder = mkdtempSync(join(tmpdir(), "orvel-test-"))
  const service = await startService({
    families,
    port: 3100,
    now: () => new Date(),
    // A call from the service to the outside fails at once instead of depending on a network.
    fetch: () => Promise.reject(new Error("This test reaches nothing outside.")),
    environment: {
      ORVEL_BOITE_NOIRE: folder,
      ALLOWED_ORIGINS: "file://",
      ORVEL_AGENT_SCENARIO: scenario,
    },
  })
  const calls: Promise<Response>[] = []
  // Every answer is noted, so that the end of the test can wait for those still under way.
  const call = (url: RequestInfo | URL, init?: RequestInit) => {
    const answer = answerCall(url, init)
    calls.push(answer)
    return answer
  }
  const answerCall = async (url: RequestInfo | URL, init?: RequestInit) => {
    const signal = init?.signal ?? undefined
    // As with a real fetch, a signal that is already aborted rejects before the service sees the
    // request.
    signal?.throwIfAborted()
    const headers = new Headers(init?.headers)
    headers.set("host", "localhost:3100")
    headers.set("origin", "file://")
    const { status, headers: answered, body } = await service.answer(new Request(url, { ...init, headers }))
    // As over a network: who leaves breaks the answer at both ends.
    const broken = body?.pipeThrough(new TransformStream(), { signal })
    return new Response(broken, { status, headers: answered })
  }
  vi.stubGlobal("fetch", call)
  onTestFinished(async () => {
    // What follows a run may still be asking.
    vi.stubGlobal("fetch", () => Promise.reject(new Error("The page is closed.")))
    // The order counts: new calls are refused first, pending ones settle, and only then does the
    // service close and its folder go.
    await Promise.allSettled(calls)
    service.close()
    rmSync(folder, { recursive: true, force: true })
  })

  installChannelProviders(() => import("./conversationCore.ts"))
  // Without a body, JSON.stringify gives undefined, so a DELETE is sent with none.
  const callPath: TestPage["call"] = (method, path, body) =>
    call(`http://localhost:3100${path}`, { method, body: JSON.stringify(body) })
  const created = await callPath("POST", "/api/moex/projects", { name: "Halle" })
  // The project must be active before the conversation is created, since create is given no
  // project of its own to use.
  setActiveProject(((await created.json()) as { id: string }).id)
  return { record: await conversation.create.invoke({}), call: callPath }
}
