/*
 * Drives the mail accounts with in-memory authorizations and a browser that is a plain function
 * given by each test. The capture itself is real: the redirect goes by fetch to port 4847, which
 * both Gmail entries use, and carries the state that the consent address announced. Connection
 * failures are read from the returned object, as nothing is thrown to the caller.
 */
import { expect, it, vi } from "vitest"
import type { MailProvider } from "#common/desktop/orvelDesktop.ts"
import type { MailboxAuthorization } from "../authorization/mailboxAuthorization.ts"
import { testEnvironment } from "../testing/testEnvironment.ts"
import { createMailAccounts } from "./mailAccounts.ts"

/** An authorization that a consent under `state` connects. */
function mailbox(address: string, consentPage: string, state = "etat"): MailboxAuthorization {
  // Starts disconnected. Only the code "bon" connects, so a test can prepare a connected mailbox
  // by calling handleCallback itself, without any browser.
  let connected = false
  return {
    // The capture takes the state that it requires from this address: it must equal the one that
    // the redirect helper sends.
    getAuthUrl: async () => `${consentPage}?state=${state}`,
    async handleCallback(code) {
      if (code !== "bon") throw new Error("Code refusé")
      connected = true
    },
    isConnected: () => connected,
    accessToken: async () => "jeton",
    getEmail: async () => address,
    async disconnect() {
      connected = false
    },
  }
}

const GOOGLE = "https://accounts.google.com/o/oauth2/v2/auth"

function accounts(browser: (address: string) => Promise<unknown>, changes = {}) {
  const mailboxes: Record<MailProvider, MailboxAuthorization> = {
    gmail: mailbox("anne@gmail.com", GOOGLE),
    "gmail-agent": mailbox("agent@gmail.com", GOOGLE),
    outlook: mailbox("anne@outlook.fr", "https://login.microsoftonline.com/common/oauth2/v2.0/authorize"),
    ...changes,
  }
  // Waits for the test's browser, then drops its answer, since the opener promises no value.
  const open = vi.fn(async (address: string) => void (await browser(address)))
  const window = { isClosed: () => false, show: vi.fn(), focus: vi.fn() }
  return {
    ...createMailAccounts(
      mailboxes,
      open,
      testEnvironment(() => null),
    ),
    open,
    window,
  }
}

const redirect = (code = "bon") => fetch(`http://127.0.0.1:4847/oauth2callback?code=${code}&state=etat`)

it("connects mailboxes through the browser, lists them and disconnects one", async () => {
  const outlook = mailbox("anne@outlook.fr", "")
  await outlook.handleCallback("bon", null)
  const { connecterCompte, listerComptes, deconnecterCompte, window } = accounts(() => redirect(), {
    outlook,
  })
  // The agent is connected first on purpose: the list below still begins with "gmail", because its
  // order is that of the provider table and not that of the connections.
  for (const id of ["gmail-agent", "gmail"]) {
    expect(await connecterCompte(id, window)).toMatchObject({ success: true, account: { id, provider: id } })
  }
  // Once for each of the two connections; the Outlook mailbox, connected beforehand, brought no
  // window forward.
  expect(window.focus).toHaveBeenCalledTimes(2)
  const addresses = async () => (await listerComptes()).map(({ id, address }) => [id, address])
  expect(await addresses()).toEqual([
    ["gmail", "anne@gmail.com"],
    ["gmail-agent", "agent@gmail.com"],
    ["outlook", "anne@outlook.fr"],
  ])
  expect(await deconnecterCompte("gmail-agent")).toEqual({ success: true })
  expect(await addresses()).toHaveLength(2)
})

it("runs one connection at a time, and the next one after a failure", async () => {
  const consent = Promise.withResolvers<string>()
  // The redirect is held back until the consent resolves, which keeps the first connection in
  // progress.
  const { connecterCompte, open } = accounts(async () => redirect(await consent.promise))
  const first = connecterCompte("gmail", null)
  await expect.poll(() => open.mock.calls.length).toBe(1)
  // Refused although Outlook has a port of its own: the limit holds across providers.
  expect(await connecterCompte("outlook", null)).toEqual({
    success: false,
    error: "Une connexion est déjà en cours. Terminez-la avant de recommencer.",
  })
  consent.resolve("mauvais")
  expect(await first).toEqual({ success: false, error: "Code refusé" })
  // The consent is already resolved, so this redirect leaves at once. Getting the code's refusal,
  // and not "déjà en cours", proves that the first failure let the next connection in.
  expect(await connecterCompte("gmail", null)).toEqual({ success: false, error: "Code refusé" })
})

// "__proto__" can be read on any plain object without being one of its own keys, and "gmail "
// shows that the identifier is not trimmed.
it.each(["__proto__", "", "gmail "])("knows no provider « %s »", async (id) => {
  const { connecterCompte, deconnecterCompte } = accounts(async () => expect.unreachable())
  const refusal = { success: false, error: `Fournisseur inconnu : ${id}` }
  expect(await connecterCompte(id, null)).toEqual(refusal)
  expect(await deconnecterCompte(id)).toEqual(refusal)
})

// The second address has the right host, but its scheme makes it another origin.
it.each([
  ["https://ailleurs.test/auth", "URL OAuth refusée (hôte non autorisé)"],
  ["http://accounts.google.com/auth", "URL OAuth refusée (hôte non autorisé)"],
  ["pas une adresse", "URL OAuth invalide"],
])("never sends the browser to %s", async (page, error) => {
  const { connecterCompte, open } = accounts(async () => {}, { gmail: mailbox("", page) })
  expect(await connecterCompte("gmail", null)).toEqual({ success: false, error })
  expect(open).not.toHaveBeenCalled()
})

it("leaves out the mailbox that cannot be read", async () => {
  const readable = mailbox("anne@outlook.fr", "")
  await readable.handleCallback("bon", null)
  // The spread keeps the other methods of the connected mailbox; only the check throws, as it
  // would before any address is read.
  const locked = {
    ...readable,
    isConnected() {
      throw new Error("Coffre verrouillé")
    },
  }
  const { listerComptes } = accounts(async () => {}, { gmail: locked, outlook: readable })
  expect((await listerComptes()).map(({ id }) => id)).toEqual(["outlook"])
})
