import { beforeAll, describe, expect, test, vi } from "vitest"
import type { MailboxReleve } from "#mail-bridges/reading/mailElement.ts"
import type { BridgeMessage, SearchHit } from "#mail-bridges/reading/messages.ts"
import type { CourrierDraft } from "#mail-bridges/sending/sendCheck.ts"
import { buildChanged } from "#tools/build.ts"
import { keyringOpenedWith, missingForKeyring } from "./harness/keyringSession.ts"
import { connect, mailWorkstation, ownerHeader, type RunningApplication } from "./harness/mailWorkstation.ts"

beforeAll(buildChanged)

const PLAN = Buffer.from("%PDF-1.7 lot 03")
const RECEIVED = {
  from: "lea@grosoeuvre.test",
  to: "anne.martin@moe.test",
  subject: "Réserves du lot 03",
  text: "Les réserves sont levées.",
  attachments: [{ name: "plan.pdf", type: "application/pdf", content: PLAN }],
}
const QUERY = { query: "subject:réserves" }
/**
 * Goes with the draft and again with the later check, so that the check can be tied to a mail
 * begun before the application died.
 */
const ATTEMPT = { tentative: "compte-rendu-12" }
const MAIL = {
  mode: "NOUVEAU",
  a: ["Jean Dupont <jean@moa.test>"],
  objet: "Compte rendu n° 12",
  corps: "Bonjour Jean,",
  pieces: [{ nom: "plan.pdf", base64: PLAN.toString("base64") }],
  ...ATTEMPT,
}

/**
 * Routes name the content differently, `data` or `contentBase64`; `contentOf` takes the one that
 * is there.
 */
interface Attachment {
  data?: string
  contentBase64?: string
}
/**
 * All replies in one type, so that a single helper serves every route. A route fills just its own
 * part, and nothing checks at run time that a field read from it exists.
 */
type Answer = BridgeMessage &
  MailboxReleve &
  CourrierDraft &
  Attachment & { results: SearchHit[]; draftId: string }

/**
 * Node's decoder takes both the usual and the URL-safe alphabet of base64, so either spelling
 * gives the same bytes.
 */
const contentOf = ({ data, contentBase64 }: Attachment) => Buffer.from((data ?? contentBase64)!, "base64")

/** Asks the routes of one mailbox, which must all succeed. */
function mailboxOf({ ask }: RunningApplication, prefix: string) {
  // The prefix is joined as it stands and must end in a slash: `gmail/` and `search` give
  // `gmail/search`. The route and the reply's text are in the failure message, which a bare status
  // would not explain.
  return async (route: string, body?: object): Promise<Answer> => {
    const reply = await ask(prefix + route, body)
    expect(reply.status, `${route} : ${reply.text}`).toBe(200)
    return reply.body as Answer
  }
}

test.each([
  { provider: "gmail", mailbox: "gmail", prefix: "gmail/", folders: "labels" },
  { provider: "gmail-agent", mailbox: "gmail", prefix: "gmail/agent/", folders: "labels" },
  { provider: "outlook", mailbox: "outlook", prefix: "outlook/", folders: "folders" },
] as const)(
  "$provider is connected in the browser, searched, read, written from and disconnected",
  async ({ provider, mailbox, prefix, folders }) => {
    const { providers, start, opened } = await mailWorkstation()
    const { address, receive, sent } = providers[mailbox]
    receive(RECEIVED)
    const application = await start()
    const { page } = application
    // The rights are correct but no mailbox is connected yet, which gives 401; after signing out,
    // the last requests of the access test get 403.
    expect((await application.ask(`${prefix}search`, QUERY)).status).toBe(401)
    const account = { id: provider, provider, address }
    expect(await connect(page, provider)).toEqual({ success: true, account })
    // One entry shows that connecting went through the browser, and did so once.
    expect(opened()).toHaveLength(1)

    const ask = mailboxOf(application, prefix)
    expect(await ask("status")).toEqual({ connected: true, email: address })
    const [found] = (await ask("search", QUERY)).results
    expect(found).toMatchObject({ from: RECEIVED.from, subject: RECEIVED.subject })
    const { messageId, threadId } = found!
    // `toEqual` allows no further field: this route gives the ids alone, without sender or
    // subject.
    expect(await ask("releve", QUERY)).toEqual({ messages: [{ messageId, threadId }] })
    // The same id goes under both names, so that one request fits the routes of each mailbox.
    expect(await ask("thread", { threadId, conversationId: threadId })).toMatchObject({
      messages: [{ body: RECEIVED.text }],
    })
    const { body, pieces } = await ask("message", { messageId })
    expect(body).toBe(RECEIVED.text)
    const { attachmentId } = pieces[0]!
    expect(contentOf(await ask("attachment", { messageId, attachmentId }))).toEqual(PLAN)
    expect(await ask(folders, {})).toHaveProperty("labels.0.name")

    // A draft is made first and then sent by its id, so sending repeats none of the text.
    const { draftId } = await ask("draft", { to: "jean@moa.test", subject: "Visite", body: "Jeudi ?" })
    await ask("send-draft", { draftId })
    expect(sent).toHaveLength(1)

    const disconnected = await page.evaluate((id) => window.orvelDesktop!.mailDisconnect(id), provider)
    expect(disconnected).toEqual({ success: true })
    // The route still answers 200, since `mailboxOf` requires it: a disconnected mailbox is a
    // normal state here, not an error.
    expect(await ask("status")).toEqual({ connected: false, email: null })
  },
)

describe.each([
  { provider: "gmail", message: "message", piece: "attachment" },
  { provider: "outlook", message: "message-courrier", piece: "piece-courrier" },
] as const)("the registered mails of $provider", ({ provider, message, piece }) => {
  test("are followed and filed", async () => {
    const { providers, start } = await mailWorkstation()
    providers[provider].receive(RECEIVED)
    const application = await start()
    await connect(application.page, provider)

    const ask = mailboxOf(application, `${provider}/`)
    // The first request has no cursor and gives the mailbox as it stands, together with a cursor
    // for the next one.
    const { elements, curseur } = await ask("boite", {})
    const { messageId, threadId } = elements[0]!
    const { pieces, ...read } = await ask(message, { messageId })
    expect(read).toMatchObject({ body: RECEIVED.text, lu: false, emplacement: "RECEPTION" })
    const { attachmentId } = pieces[0]!
    expect(contentOf(await ask(piece, { messageId, attachmentId }))).toEqual(PLAN)

    await ask("modifier", { threadId, lu: true, archive: true })
    // Asked with that cursor, the reply must hold exactly one element: the same message, in its
    // new state.
    expect((await ask("boite", { curseur })).elements).toMatchObject([
      { messageId, lu: true, archive: true, emplacement: "ARCHIVE" },
    ])
  })

  test("leave once, though the application dies before it hears that they were drafted, then sent", async () => {
    const { providers, start } = await mailWorkstation()
    // Kept by the provider through all three runs, so their sizes count what was done in total.
    const { messages, sent } = providers[provider]

    /** The provider acts; the application is killed before the answer comes, and starts again. */
    async function dieDuring(
      { ask, kill }: RunningApplication,
      route: string,
      body: object,
      hasActed: () => boolean,
    ): Promise<RunningApplication> {
      providers.spoil(/^POST .*\/(drafts|messages|send)$/, "no answer")
      // The expectation is attached before the wait: the request fails when the application is
      // killed, and a rejection that nobody handles yet would count as an error of the run.
      const unanswered = expect(ask(`${provider}/${route}`, body)).rejects.toThrow(/hang up|ECONNRESET/)
      // Killing sooner could stop the request before the provider had acted, which is not the case
      // under test.
      await vi.waitUntil(hasActed)
      kill()
      await unanswered
      return start()
    }

    const first = await start()
    await connect(first.page, provider)
    // No mail was received in this test, so the first message in the mailbox is the draft itself.
    const second = await dieDuring(first, "courrier-brouillon", MAIL, () => messages.size === 1)
    // The id of the draft was lost with the answer. The same mail, asked again after the restart
    // with the same `tentative`, must give a `brouillon` that can be sent.
    const { brouillon } = await mailboxOf(second, `${provider}/`)("courrier-brouillon", MAIL)
    const third = await dieDuring(second, "courrier-envoyer", { brouillon }, () => sent.length === 1)
    // This run never heard that the mail was sent, and must find it out by asking.
    const checked = await mailboxOf(third, `${provider}/`)("courrier-verifier", { brouillon, ...ATTEMPT })
    expect(checked).toMatchObject({ etat: "ENVOYE" })

    // A caller that asks again without checking sends nothing more.
    await third.ask(`${provider}/courrier-envoyer`, { brouillon })
    expect(sent).toHaveLength(1)
  })
})

test("the mailboxes answer the backend alone, while their user is signed in", async () => {
  const { start } = await mailWorkstation()
  const { page, ask, signOut } = await start()
  // Each entry changes one header and leaves the others correct, so a refusal shows that this
  // header alone is enough to be turned away.
  const strangers = {
    "another program": { "x-orvel-mail-capability": undefined },
    "a program that guesses": { "x-orvel-mail-capability": "0".repeat(64) },
    "the backend, for another user": { "x-orvel-mail-owner": ownerHeader("marc") },
    "a page": { Origin: "https://page.test" },
    "a page whose host name leads to this machine": { Host: "page.test:4848" },
  }
  const routes = ["gmail/status", "gmail/agent/status", "outlook/status"]
  for (const route of routes) {
    // The unchanged request goes first: if it failed, the refusals below would prove nothing.
    expect((await ask(route)).status).toBe(200)
    for (const [stranger, headers] of Object.entries(strangers)) {
      // Compares the whole text, so the reply can't tell a caller which header was wrong.
      expect((await ask(route, undefined, headers)).text, stranger).toBe('{"error":"Forbidden"}')
    }
  }
  // Runs in the page, under the browser's own rules for requests to another origin. `then(String,
  // String)` makes text of either outcome, which can be handed back to the test where a `Response`
  // can't.
  const readFromPage = () => fetch("http://127.0.0.1:4848/gmail/status").then(String, String)
  expect(await page.evaluate(readFromPage)).toBe("TypeError: Failed to fetch")

  await signOut()
  // `ask` still sends the headers it got at sign-in, so the refusal comes from the user having
  // left.
  for (const route of routes) expect((await ask(route)).status).toBe(403)
})

describe("the system's keychain", () => {
  // The same message serves for a keychain that stays locked and for one that isn't there.
  const LOCKED =
    "Le coffre sécurisé du système est indisponible. Déverrouillez-le pour connecter votre messagerie."

  test("keeps a mailbox connected from one run to the next, and closed while it is locked", async ({
    skip,
  }) => {
    // Looked up before the workstation is made, so that a skipped test starts nothing.
    const missing = missingForKeyring()
    if (missing.length > 0) {
      console.warn(`Skipped: this machine has no ${missing.join(" and no ")}.`)
      skip()
    }

    const { start } = await mailWorkstation()
    // Each start has a session bus of its own, while the keyring's files lie in the workstation's
    // home and pass from run to run.
    const first = await start(keyringOpenedWith("chantier"))
    expect(await connect(first.page, "outlook")).toMatchObject({ success: true })
    // Waits for the end, so that two sessions don't use the same keyring files at once.
    await first.quit()

    const second = await start(keyringOpenedWith("chantier"))
    // This run calls no `connect`, so access to the mailbox must come from what the keychain kept.
    expect((await second.ask("outlook/folders", {})).status).toBe(200)
    await second.quit()

    // Another password doesn't open the keyring of the first run. The user is signed in as before,
    // but the stored mailbox can't be read, and a new one can't be connected either.
    const locked = await start(keyringOpenedWith("autre"))
    expect(await locked.ask("outlook/folders", {})).toMatchObject({ status: 500, body: { error: LOCKED } })
    expect(await connect(locked.page, "gmail")).toEqual({ success: false, error: LOCKED })
  })

  test("is needed to connect a mailbox: without one, the browser isn't even opened", async () => {
    const { start, opened } = await mailWorkstation()
    const { page } = await start({ environment: { DBUS_SESSION_BUS_ADDRESS: "" } })
    expect(await connect(page, "gmail")).toEqual({ success: false, error: LOCKED })
    // Refused before the browser opens, so the user doesn't go through the provider's pages for an
    // access that couldn't be kept.
    expect(opened()).toEqual([])
  })
})
