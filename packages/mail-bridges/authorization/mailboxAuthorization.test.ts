/*
 * Runs a mailbox connection through consent, callback, renewal and disconnection, for the two
 * Gmail purposes and for Outlook. Requests end in a fake gateway, records in the `stored` map, and
 * time moves when a test advances the clock. `beforeEach` replaces this shared state and signs
 * Anne in. Mailboxes built in one test share the records and the signed-in user, but each keeps
 * its own pending flow and renewal.
 */
import { beforeEach, describe, expect, it } from "vitest"
import { createMailCaller, type MailOwner } from "../caller/mailCaller.ts"
import { testEnvironment, type TestEnvironment, testKeychain } from "../testing/testEnvironment.ts"
import { tokenVault } from "../tokens/tokenVault.ts"
import { gmailAuthorization } from "./gmailAuthorization.ts"
import { createMailboxAuthorization, type MailboxAuthorization } from "./mailboxAuthorization.ts"
import { outlookAuthorization } from "./outlookAuthorization.ts"

const ANNE: MailOwner = { userId: "anne", tenantId: "t", verifiedEmail: "anne@chantier.fr" }
const MARC: MailOwner = { userId: "marc", tenantId: "t" }
const ANNE_KEY = '["t","anne"]'

type Connection = "gmail" | "gmail-agent" | "outlook"
const CONNECTIONS: Connection[] = ["gmail", "gmail-agent", "outlook"]

/** The hosted gateway and the providers' address services. Each exchange or renewal gives the next token. */
function gateway() {
  // Counts exchanges and renewals together. The other paths return or throw before the count, so
  // after one connection the first renewal gives `access-2`.
  let given = 0
  const state = {
    client: "client-1",
    /** Holds back the answers to these paths. */
    slow: new Map<string, Promise<unknown>>(),
    async answer(request: Request): Promise<unknown> {
      const { pathname } = new URL(request.url)
      // A path that isn't held goes straight on. A held request takes its number only once
      // released, after those that were answered meanwhile.
      await state.slow.get(pathname)
      if (pathname.endsWith("/config")) {
        return { google: { client_id: state.client }, outlook: { client_id: state.client } }
      }
      if (pathname === "/oauth2/v2/userinfo") return { email: "Anne@chantier.fr" }
      if (pathname.endsWith("/logout")) throw new TypeError("fetch failed")
      given += 1
      // Only the middle part of the token carries data. Renewals get neither this token nor a
      // refresh token, so the stored ones have to survive them.
      const idToken = Buffer.from(JSON.stringify({ preferred_username: "Anne@chantier.fr", tid: "t1" }))
      return {
        access_token: `access-${given}`,
        expires_in: 3600,
        ...(pathname.endsWith("/exchange") && {
          refresh_token: "refresh-1",
          id_token: `e.${idToken.toString("base64url")}.s`,
        }),
      }
    },
  }
  return state
}

let hosted = gateway()
let environment: TestEnvironment
let caller = createMailCaller()
let stored = new Map<string, unknown>()
let keychain = testKeychain()

beforeEach(() => {
  hosted = gateway()
  environment = testEnvironment((request) => hosted.answer(request))
  caller = createMailCaller()
  // Mailboxes built later listen to this caller: each further change of owner drops their pending
  // flow and outdates their running work.
  caller.setMailOwner(ANNE)
  stored = new Map()
  keychain = testKeychain()
})

function authorization(connection: Connection): MailboxAuthorization {
  // Looks `stored` up at each call, so tests can plant records in it or count them without going
  // through a mailbox.
  const store = {
    get: (key: string) => stored.get(key),
    set: (key: string, value: unknown) => void stored.set(key, value),
    delete: (key: string) => void stored.delete(key),
  }
  const vault = tokenVault(store, keychain)
  const create = createMailboxAuthorization
  if (connection === "outlook")
    return create(outlookAuthorization(environment), vault, caller, environment.clock)
  const purpose = connection === "gmail" ? "classic" : "agent"
  return create(gmailAuthorization(purpose, environment), vault, caller, environment.clock)
}

/**
 * Opens a flow and gives its state. A second call replaces the pending flow, and the first state
 * no longer serves.
 */
async function consent(mailbox: MailboxAuthorization): Promise<string> {
  return new URL(await mailbox.getAuthUrl()).searchParams.get("state")!
}

async function connected(connection: Connection): Promise<MailboxAuthorization> {
  const mailbox = authorization(connection)
  await mailbox.handleCallback("code", await consent(mailbox))
  return mailbox
}

/**
 * Matches the end of the path, so `/exchange` finds the request of whichever connection is under
 * test.
 */
const sentTo = (path: string) =>
  environment.requests.filter(({ url }) => new URL(url).pathname.endsWith(path))

describe.each(CONNECTIONS)("%s", (connection) => {
  it("exchanges the code of the consent with the flow's own verifier", async () => {
    const mailbox = authorization(connection)
    const page = new URL(await mailbox.getAuthUrl())
    await mailbox.handleCallback("code-du-navigateur", page.searchParams.get("state"))

    const exchange = await sentTo("/exchange")[0]!.json()
    // The page shows only the SHA-256 digest of the verifier, in base64url; the verifier itself
    // first appears in the exchange. Hashing it again proves that both belong to one flow.
    const digest = await crypto.subtle.digest("SHA-256", Buffer.from(exchange.code_verifier))
    expect(page.searchParams.get("code_challenge")).toBe(Buffer.from(digest).toString("base64url"))
    expect(exchange).toMatchObject({
      code: "code-du-navigateur",
      redirect_uri: page.searchParams.get("redirect_uri"),
    })
    expect(mailbox.isConnected()).toBe(true)
    expect(await mailbox.accessToken()).toBe("access-1")
    expect(await mailbox.getEmail()).toBe("Anne@chantier.fr")
  })

  it("accepts a code once, within ten minutes, with the state that it gave", async () => {
    const mailbox = authorization(connection)
    const mismatched = await consent(mailbox)
    await expect(mailbox.handleCallback("code", "autre")).rejects.toThrow("OAuth state mismatch")
    // The right state comes too late here: the failed attempt has already used up the flow.
    await expect(mailbox.handleCallback("code", mismatched)).rejects.toThrow("No pending OAuth flow")

    const late = await consent(mailbox)
    // One millisecond more than ten minutes.
    environment.clock.advance(600_001)
    await expect(mailbox.handleCallback("code", late)).rejects.toThrow("OAuth flow expired")
    // All three refusals come before the code is sent anywhere.
    expect(sentTo("/exchange")).toEqual([])
  })

  it("renews an expired token once for all who wait for it, and keeps the refresh token", async () => {
    const mailbox = await connected(connection)
    // The token was given for 3,600 seconds, so nothing is left of it.
    environment.clock.advance(3_600_000)
    // The first call to reach the renewal starts it, and the others wait for the same promise.
    const tokens = await Promise.all(Array.from({ length: 10 }, () => mailbox.accessToken()))
    expect(new Set(tokens)).toEqual(new Set(["access-2"]))
    expect(sentTo("/refresh")).toHaveLength(1)

    // The first renewal brought no refresh token, so the second must send the one from the
    // exchange. It also shows that a finished renewal isn't handed out again.
    environment.clock.advance(3_600_000)
    expect(await mailbox.accessToken()).toBe("access-3")
    expect(await sentTo("/refresh")[1]!.json()).toMatchObject({ refresh_token: "refresh-1" })
  })

  it("leaves a mailbox connected meanwhile as it is when a late renewal ends", async () => {
    const mailbox = await connected(connection)
    environment.clock.advance(3_600_000)
    const held = Promise.withResolvers<unknown>()
    const refreshPath = { gmail: "/oauth/google/refresh", "gmail-agent": "/oauth/google/agent/refresh" }
    hosted.slow.set(
      connection === "outlook" ? "/oauth/outlook/refresh" : refreshPath[connection],
      held.promise,
    )
    // The expectation is attached before the renewal is released, so its rejection is already
    // awaited when it comes.
    const late = expect(mailbox.accessToken()).rejects.toThrow(/remplacée ou déconnectée/)
    // The disconnection must fall during the renewal, so the test waits until the request has
    // left.
    await expect.poll(() => sentTo("/refresh")).toHaveLength(1)

    await mailbox.disconnect()
    await mailbox.handleCallback("code", await consent(mailbox))
    // This is `access-2`, from the new exchange. The released renewal then gets `access-3`, which
    // must neither replace it nor reach the first caller.
    const token = await mailbox.accessToken()
    held.resolve(null)
    await late
    expect(await mailbox.accessToken()).toBe(token)
  })

  it("shows a mailbox to its owner only, who finds it again at the next sign-in", async () => {
    const mailbox = await connected(connection)
    caller.setMailOwner(MARC)
    expect(mailbox.isConnected()).toBe(false)
    await expect(mailbox.accessToken()).rejects.toThrow()
    expect(await mailbox.getEmail()).toBeNull()
    // Marc's disconnection must leave Anne's record alone; she still gets `access-1` below.
    await mailbox.disconnect()

    caller.setMailOwner(null)
    expect(mailbox.isConnected()).toBe(false)
    caller.setMailOwner(ANNE)
    expect(await mailbox.accessToken()).toBe("access-1")
  })

  it("gives no consent to the user who comes after the one who asked", async () => {
    const mailbox = authorization(connection)
    const state = await consent(mailbox)
    caller.setMailOwner(MARC)
    // The change of owner has dropped Anne's flow, so even its correct state finds nothing.
    await expect(mailbox.handleCallback("code", state)).rejects.toThrow("No pending OAuth flow")

    const held = Promise.withResolvers<unknown>()
    // Holds the exchange of each connection, whichever one is running.
    for (const path of [
      "/oauth/google/exchange",
      "/oauth/google/agent/exchange",
      "/oauth/outlook/exchange",
    ]) {
      hosted.slow.set(path, held.promise)
    }
    const exchanged = expect(mailbox.handleCallback("code", await consent(mailbox))).rejects.toThrow(
      /annulée\.$/,
    )
    // Marc's exchange is under way when Anne returns. Its tokens belong to neither session, so
    // nothing may be stored.
    caller.setMailOwner(ANNE)
    held.resolve(null)
    await exchanged
    expect(stored.size).toBe(0)
  })

  it("opens no consent that could not be kept, or for nobody", async () => {
    keychain.locked = true
    await expect(authorization(connection).getAuthUrl()).rejects.toThrow("Le coffre sécurisé du système")
    // The keychain is still locked, yet the message is about signing in: the owner is checked
    // first.
    caller.setMailOwner(null)
    await expect(authorization(connection).getAuthUrl()).rejects.toThrow(
      "Connectez-vous à Orvel avant de connecter",
    )
  })

  it("forgets the tokens on request, whatever the provider says", async () => {
    const mailbox = await connected(connection)
    // The gateway makes the Outlook logout fail. The record is deleted before that call, and the
    // failure is only logged.
    await mailbox.disconnect()
    expect(mailbox.isConnected()).toBe(false)
    expect(stored.size).toBe(0)
  })
})

it.each([
  ["gmail", 60_000],
  ["outlook", 300_000],
] as const)("renews the %s token when %i ms are left, not one more", async (connection, margin) => {
  const mailbox = await connected(connection)
  // For Gmail this leaves 60,001 ms, one more than the margin, and the token is kept. The next
  // millisecond leaves exactly 60,000, and it is renewed.
  environment.clock.advance(3_600_000 - margin - 1)
  expect(await mailbox.accessToken()).toBe("access-1")
  environment.clock.advance(1)
  expect(await mailbox.accessToken()).toBe("access-2")
})

it.each([
  ["gmail", "gmail-tokens", { access_token: "a", account_email: "ANNE@chantier.fr" }],
  ["outlook", "outlook-tokens", { accessToken: "a", account: { username: "ANNE@chantier.fr" } }],
] as const)(
  "recognises the %s mailbox of an earlier version by its confirmed address",
  (connection, key, record) => {
    // Written straight into the store, with no owner and with the address in another case.
    stored.set(key, record)
    const mailbox = authorization(connection)
    // Without a confirmed address nobody can claim the record.
    caller.setMailOwner({ ...ANNE, verifiedEmail: undefined })
    expect(mailbox.isConnected()).toBe(false)
    caller.setMailOwner(ANNE)
    // This question also writes Anne's key into the record. Marc then has the same confirmed
    // address but comes too late, so the order of these steps matters.
    expect(mailbox.isConnected()).toBe(true)
    caller.setMailOwner({ ...MARC, verifiedEmail: "anne@chantier.fr" })
    expect(mailbox.isConnected()).toBe(false)
  },
)

it("asks for the agent's own rights, and refuses its tokens once Google knows it by another client", async () => {
  const agent = await connected("gmail-agent")
  expect(authorization("gmail").isConnected()).toBe(false)
  const scopes = new URL(await agent.getAuthUrl()).searchParams.get("scope")
  expect(scopes).toBe(
    ["gmail.readonly", "gmail.compose", "userinfo.email"]
      .map((scope) => `https://www.googleapis.com/auth/${scope}`)
      .join(" "),
  )
  hosted.client = "client-2"
  // `isConnected` reads only the record and can't notice the new client; `accessToken` asks the
  // gateway first, and fails.
  expect(agent.isConnected()).toBe(true)
  await expect(agent.accessToken()).rejects.toThrow("Connectez Gmail pour l’agent dans Réglages > E-mail.")
})

it("stores the records as earlier versions read them", async () => {
  await connected("gmail")
  await connected("outlook")
  // Reads the same records through a vault whose writes go nowhere, so the check can't alter them.
  const vault = tokenVault({ get: (key) => stored.get(key), set() {}, delete() {} }, keychain)
  const expiry = environment.clock.now() + 3_600_000
  expect(vault.get("gmail-tokens")).toEqual({
    access_token: "access-1",
    refresh_token: "refresh-1",
    expiry_date: expiry,
    id_token: expect.any(String),
    oauth_client_id: "client-1",
    oauth_purpose: "classic",
    orvel_owner: ANNE_KEY,
  })
  // Outlook connected second and the gateway counts for both, hence `access-2`. The clock stood
  // still, so both records share one expiry.
  expect(vault.get("outlook-tokens")).toEqual({
    accessToken: "access-2",
    refreshToken: "refresh-1",
    expiresOn: new Date(expiry).toISOString(),
    account: {
      homeAccountId: "Anne@chantier.fr",
      environment: "login.microsoftonline.com",
      tenantId: "t1",
      username: "Anne@chantier.fr",
    },
    orvel_owner: ANNE_KEY,
  })
})
