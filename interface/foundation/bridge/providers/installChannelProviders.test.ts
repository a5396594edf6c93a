// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import type { ConversationCore } from "../../conversations/conversationCore.ts"
import type { TurnOutcome } from "../../conversations/conversationPlatforms.ts"
import { ConversationRefuseeError } from "../../conversations/conversationRefuseeError.ts"
import { localConversations } from "../../conversations/localConversations.ts"
import { setActiveProject } from "../../projects/activeProject.ts"
import { conversation, ipcBridge } from "../ipcBridge.ts"
import { installChannelProviders } from "./installChannelProviders.ts"

/**
 * Holds just the members that sending uses. `send` is declared further down, which works because
 * `conversationPlatformFor` reads it when called, not when this object is built.
 */
const core = {
  ensureBackendConversation: vi.fn(async () => {}),
  conversationPlatformFor: () => ({ send, stop: vi.fn(), getHistory: () => [] }),
  executionModeOf: () => "approfondi",
} as Partial<ConversationCore> as ConversationCore
/**
 * Shared by the tests, which queue a single refusal or rejection on it; otherwise a turn ends
 * without a refusal.
 */
const send = vi.fn(async (): Promise<TurnOutcome> => ({ askUserQuestion: null }))

// Installed once for all the tests below, which reach the providers through `invoke` as a page
// would.
installChannelProviders(async () => core)

// The empty record list and the default settings expected below depend on starting with nothing
// stored.
beforeEach(() => localStorage.clear())
// Puts back `window.fetch` and `window.open` after the tests that spy on them.
afterEach(() => void vi.restoreAllMocks())

test("a new conversation belongs to the window's project, and holds no key", async () => {
  setActiveProject("tilleuls")
  const changes: unknown[] = []
  const stop = conversation.listChanged.on((change) => changes.push(change))
  // The request names the project `autre`, yet the active project `tilleuls` must win. The cast
  // lets the additional key past the type.
  const { id, name, extra } = await conversation.create.invoke({
    extra: { workspace: "/plans", orvelProjectId: "autre" } as { workspace: string },
  })
  stop()
  expect({ name, extra }).toMatchObject({
    name: "Nouvelle conversation",
    extra: { workspace: "/plans", orvelProjectId: "tilleuls" },
  })
  expect(changes).toEqual([{ conversationId: id, action: "created" }])

  // The key comes in with an updated model. The check below searches the whole of local storage,
  // so a copy kept under another entry would fail it too.
  const model = { ...localConversations()[id]!.model, apiKey: "sk-secret" }
  await conversation.update.invoke({ id, updates: { model, extra: { pinned: true } }, mergeExtra: true })
  expect(localConversations()[id]!.extra).toMatchObject({ workspace: "/plans", pinned: true })
  expect(JSON.stringify({ ...localStorage })).not.toContain("sk-secret")
})

test("an update of an unknown conversation changes nothing", async () => {
  // The answer is true even so; the empty list proves that the update did not create a record.
  expect(await conversation.update.invoke({ id: "absente", updates: { name: "x" } })).toBe(true)
  expect(localConversations()).toEqual({})
})

test.each([
  { status: 200, removed: true },
  { status: 404, removed: true },
  { status: 500, removed: false },
])("a conversation goes when the backend no longer has it ($status)", async ({ status, removed }) => {
  const fetch = vi.spyOn(window, "fetch").mockResolvedValue(new Response(null, { status }))
  // The slash tests the encoding: unescaped, `conv/1` would be read as two path segments instead
  // of one id.
  await conversation.create.invoke({ id: "conv/1" })
  expect(await conversation.remove.invoke({ id: "conv/1" })).toBe(removed)
  expect("conv/1" in localConversations()).toBe(!removed)
  expect(String(fetch.mock.calls[0]![0])).toMatch(/conversations\/conv%2F1$/)
})

test("a message is sent once the backend knows the conversation", async () => {
  const message = { conversation_id: "c", msg_id: "m", input: "Bonjour" }
  expect(await conversation.sendMessage.invoke(message)).toEqual({ success: true })
  expect(core.ensureBackendConversation).toHaveBeenCalledWith("c", "Brisal")
  // The message names no mode, so `approfondi` comes from `executionModeOf`. The last argument is
  // the pending promise itself, which shows that the provider did not wait for it.
  expect(send).toHaveBeenCalledWith("m", "Bonjour", "approfondi", expect.any(Promise))
  // A refusal is an ordinary outcome of a turn, not a rejection, and its text comes back as `msg`.
  send.mockResolvedValueOnce({ askUserQuestion: null, refusal: "Trop long." })
  expect(await conversation.sendMessage.invoke(message)).toEqual({ success: false, msg: "Trop long." })
})

// A `ConversationRefuseeError` keeps its own words, while the text of an unexpected error is
// replaced by the general sentence.
test.each([
  { failure: new ConversationRefuseeError("Créez d’abord un projet."), text: "Créez d’abord un projet." },
  { failure: new TypeError("x is undefined"), text: "L'envoi n'a pas abouti. Réessayez dans un instant." },
])("a message that cannot leave says so in the chat: $text", async ({ failure, text }) => {
  send.mockRejectedValueOnce(failure)
  const events: unknown[] = []
  const stop = conversation.responseStream.on((event) => events.push(event))
  const message = { conversation_id: "c", msg_id: "m", input: "Bonjour" }
  expect(await conversation.sendMessage.invoke(message)).toEqual({ success: false, msg: text })
  stop()
  // The event carries the same text as the returned result, with both ids of the message that
  // failed.
  expect(events).toEqual([{ type: "error", data: text, msg_id: "m", conversation_id: "c" }])
})

test("settings hold their default until set", async () => {
  const { getNotificationEnabled, setNotificationEnabled, getCloseToTray } = ipcBridge.systemSettings
  expect(await getNotificationEnabled.invoke()).toBe(true)
  expect(await getCloseToTray.invoke()).toBe(false)
  // The zero is judged by truthiness when written, and comes back as the boolean false.
  await setNotificationEnabled.invoke({ enabled: 0 as unknown as boolean })
  expect(await getNotificationEnabled.invoke()).toBe(false)
})

test("only web addresses leave the page", async () => {
  const open = vi.spyOn(window, "open").mockReturnValue(null)
  // The scheme is matched whatever its case, so the uppercase address opens and the other two do
  // not.
  for (const address of ["mailto:a@b.fr", "file:///etc/passwd", "HTTPS://orvel.test"]) {
    await ipcBridge.shell.openExternal.invoke(address)
  }
  expect(open.mock.calls.map(([address]) => address)).toEqual(["HTTPS://orvel.test"])
})

test("mailboxes are asked of the desktop process alone", async () => {
  const { connectAccount, disconnectAccount, listAccounts } = ipcBridge.email
  // With no desktop object on the window, listing still succeeds with no accounts, whereas
  // connecting fails.
  expect(await listAccounts.invoke()).toEqual({ success: true, data: { accounts: [] } })
  expect(await connectAccount.invoke({ provider: "gmail" })).toMatchObject({ success: false })

  const mailDisconnect = vi.fn(async () => ({ success: true }))
  // Offers one method only, enough to get past the missing-desktop answer and reach the check of
  // the account id.
  window.orvelDesktop = { mailDisconnect } as unknown as typeof window.orvelDesktop
  expect(await disconnectAccount.invoke({ accountId: "imap" })).toEqual({
    success: false,
    msg: "Compte inconnu.",
  })
  expect(await disconnectAccount.invoke({ accountId: "outlook" })).toEqual({ success: true })
  // One call in all: `imap` was turned away before reaching the desktop.
  expect(mailDisconnect).toHaveBeenCalledExactlyOnceWith("outlook")
  // A plain assignment is not undone by `restoreAllMocks`, so it is removed by hand.
  delete window.orvelDesktop
})
