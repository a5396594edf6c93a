/*
 * Checks how a session token becomes the owner for whom the mail bridges act. The session helper
 * records every owner that is published and gives the identity service's answers through a
 * callback, on a clock that the tests move by hand. The tests follow a token through its
 * validation, its replacement by another, a silent service, sign-out and expiry. The rule
 * throughout is that no owner stands while a different token is being verified.
 */
import { expect, it } from "vitest"
import { testEnvironment } from "../testing/testEnvironment.ts"
import type { MailOwner } from "./mailCaller.ts"
import { createMailSession } from "./mailSession.ts"

const NOW = testEnvironment(() => null).clock.now()
const IDENTITY = {
  NEXT_PUBLIC_SUPABASE_URL: "https://identite.test/ancien",
  NEXT_PUBLIC_SUPABASE_ANON_KEY: "public",
}
const USER = {
  id: "u1",
  app_metadata: { tenant_id: "t1" },
  email: "a@b.fr",
  email_confirmed_at: "2025-01-01",
}

/**
 * Only the middle part carries data, as base64url JSON. By default it expires one hour after NOW,
 * in seconds, while the clock counts milliseconds. The mark changes the text of the token without
 * changing its user.
 */
function token({ sub = "u1", exp = (NOW / 1000 + 3600) as unknown, mark = "" } = {}): string {
  return `en-tete.${Buffer.from(JSON.stringify({ sub, exp, mark })).toString("base64url")}.signature`
}

function session(answer: (request: Request) => unknown = () => USER, identity = IDENTITY) {
  const environment = testEnvironment(answer)
  const owners: (MailOwner | null)[] = []
  const mailSession = createMailSession(
    () => identity,
    (owner) => owners.push(owner),
    environment,
  )
  // Merges the session with its environment, so a test can take set, clock and requests from one
  // object.
  return { ...mailSession, ...environment, owners }
}

it("asks the identity service once, whatever the number of calls with the same token", async () => {
  const { set, requests, owners } = session()
  // The three calls start before any answer has come and must share one validation; the later call
  // finds the token already accepted.
  await Promise.all([set(token()), set(token()), set(token())])
  await set(token())
  expect(requests).toHaveLength(1)
  // The path "/ancien" of the configured address is gone: only its origin is used.
  expect(requests[0]!.url).toBe("https://identite.test/auth/v1/user")
  expect(requests[0]!.headers.get("authorization")).toBe(`Bearer ${token()}`)
  expect(requests[0]!.headers.get("apikey")).toBe("public")
  // The null comes first, because the former owner is dropped before the service is asked.
  expect(owners).toEqual([null, { userId: "u1", tenantId: "t1", verifiedEmail: "a@b.fr" }])
})

it("keeps an unconfirmed address for nothing", async () => {
  // The service still returns the address, but without a confirmation date it must not reach the
  // owner.
  const { set, owners } = session(() => ({ ...USER, email_confirmed_at: null }))
  await set(token())
  expect(owners.at(-1)).toEqual({ userId: "u1", tenantId: "t1" })
})

// The first token names u2 while the service answers for u1, so the two must agree. An expiry
// equal to the present second already counts as expired, and one that is not a number is refused
// as well.
it.each([
  ["another user's token", token({ sub: "u2" }), USER, "Session Orvel sans cabinet ou expirée."],
  ["a user without a firm", token(), { ...USER, app_metadata: {} }, "Session Orvel sans cabinet ou expirée."],
  ["an expired token", token({ exp: NOW / 1000 }), USER, "Session Orvel sans cabinet ou expirée."],
  ["a token without an expiry", token({ exp: "demain" }), USER, "Session Orvel sans cabinet ou expirée."],
  ["a text that is no token", "jeton", USER, "Session Orvel sans cabinet ou expirée."],
  [
    "a refusal",
    token(),
    new Response(null, { status: 401 }),
    "Reconnectez-vous à Orvel pour accéder à Gmail.",
  ],
  ["an endless token", "j".repeat(16_385), USER, "Session Orvel invalide."],
  ["something else than a text", { jeton: 1 }, USER, "Session Orvel invalide."],
])("refuses %s and leaves no owner", async (_, given, answer, text) => {
  const { set, owners } = session(() => answer)
  await expect(set(given)).rejects.toThrow(text)
  // Exactly one entry: the owner is dropped once and none is published after the failure.
  expect(owners).toEqual([null])
})

it("sends no token over an open connection", async () => {
  const { set, requests } = session(() => USER, {
    ...IDENTITY,
    NEXT_PUBLIC_SUPABASE_URL: "http://identite.test",
  })
  await expect(set(token())).rejects.toThrow("Identité Orvel non configurée.")
  // The address is refused for its http scheme before a request is made, so the token never
  // leaves.
  expect(requests).toEqual([])
})

it("forgets the owner at sign-out, even while a validation still waits for its answer", async () => {
  const answer = Promise.withResolvers<unknown>()
  const { set, requests, owners } = session(() => answer.promise)
  // The expectation is attached before the sign-out, so the rejection has a handler when it comes.
  const waiting = expect(set(token())).rejects.toThrow("Session Orvel remplacée.")
  await set(null)
  // The valid answer arrives too late on purpose: it must not bring back an owner after the
  // sign-out.
  answer.resolve(USER)
  await waiting
  expect(requests[0]!.signal.aborted).toBe(true)
  expect(owners.every((owner) => owner === null)).toBe(true)
})

it("drops the owner before it verifies another token, and lets the last token win", async () => {
  // The answer to the second token never comes, so that validation is still pending when the third
  // token replaces it.
  const answers = new Map([
    [token({ mark: "a" }), Promise.resolve(USER)],
    [token({ mark: "b" }), Promise.withResolvers<unknown>().promise],
    [token({ mark: "c" }), Promise.resolve({ ...USER, app_metadata: { tenant_id: "t3" } })],
  ])
  // Slicing off seven characters removes "Bearer " and leaves the token as the key.
  const { set, owners } = session((request) => answers.get(request.headers.get("authorization")!.slice(7)))
  await set(token({ mark: "a" }))
  const overtaken = expect(set(token({ mark: "b" }))).rejects.toThrow("Session Orvel remplacée.")
  // Read without waiting for the new validation: the former owner must be gone as soon as another
  // token is set.
  expect(owners.at(-1)).toBeNull()
  await set(token({ mark: "c" }))
  await overtaken
  expect(owners.at(-1)).toMatchObject({ tenantId: "t3" })
})

it("holds no page back while the identity service stays silent, and recovers by itself", async () => {
  let answer: unknown = new Promise(() => {})
  const { set, clock, requests, owners } = session(() => answer)
  const first = expect(set(token())).rejects.toThrow("Pas de réponse de identite.test en 10 s.")
  // Reaches the limit of ten seconds exactly, which ends the first wait with the error.
  clock.advance(10_000)
  await first

  // Answered at once, without a request, then with one new attempt behind the answers.
  await expect(set(token())).rejects.toThrow("Pas de réponse")
  expect(requests).toHaveLength(1)
  clock.advance(5_000)
  answer = USER
  // Five seconds later this call still gets the remembered failure at once, but it also starts a
  // new attempt. The poll waits for that attempt to publish the owner, and the last call then
  // needs no third request.
  await expect(set(token())).rejects.toThrow("Pas de réponse")
  await expect.poll(() => owners.at(-1)).toMatchObject({ userId: "u1" })
  await set(token())
  expect(requests).toHaveLength(2)
})

it("ends the session when its token expires, within what a timer can wait", async () => {
  const { set, clock, owners } = session()
  await set(token())
  // The token lasts 3,600 seconds, or 3,600,000 ms: one millisecond before that the owner still
  // stands, and the next one ends the session.
  clock.advance(3_599_999)
  expect(owners.at(-1)).not.toBeNull()
  clock.advance(1)
  expect(owners.at(-1)).toBeNull()

  // Thirty days are 2,592,000,000 ms, more than the 2,147,483,647 that a timer accepts. The wait
  // must be cut to that limit, because Node fires a timer with a longer delay almost at once.
  await set(token({ exp: clock.now() / 1000 + 30 * 86_400 }))
  expect(clock.waiting()).toEqual([2_147_483_647])
})
