/*
 * Runs the hosted sign-in against a local identity service, started afresh for each test. Pages
 * opened in one test share its storage, so a second page finds the session that the first one
 * left. Tests steer the token lifetime, the service's failures and the network, then check which
 * token a page gives and what it told the mocks. The cases turn on one difference: a lost network
 * keeps the session, while a refusal by the service or a sign-out ends it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { startIdentityService, type IdentityService } from "#tests/stand-ins/identity/identityService.ts"
import { memoryStorage, openHostedPage } from "#tests/stand-ins/identity/hostedPage.ts"
import type { SafeStorage } from "../storage/safeStorage.ts"

const CAMILLE = { email: "camille@atelier.example", password: "Chantier-2025", tenantId: "cabinet-1" }

let service: IdentityService
let storage: SafeStorage
let network: { up: boolean; back: PromiseWithResolvers<void> }
const mailSession = vi.fn<(token: string | null) => Promise<void>>(async () => undefined)
const sessionChanged = vi.fn<() => void>()
const sessionEnded = vi.fn<() => void>()

/** Another call is another window, or a restart, of the same computer. */
function openWindow() {
  return openHostedPage(service, {
    storage,
    // The flag is read at each request, so a test can cut the network of a page that is already
    // open.
    fetch: (input, init) =>
      network.up ? fetch(input, init) : Promise.reject(new TypeError("Failed to fetch")),
    // The wait also ends on abort, so a renewal that is given up does not hang on a network that
    // never returns.
    networkBack: (signal) =>
      Promise.race([
        network.back.promise,
        new Promise<void>((resolve) => signal.addEventListener("abort", () => resolve())),
      ]),
    mailSession,
    sessionChanged,
    sessionEnded,
  })
}

beforeEach(async () => {
  service = await startIdentityService()
  service.accounts.create(CAMILLE)
  storage = memoryStorage()
  // A settled promise cannot wait again, so each test needs a new one.
  network = { up: true, back: Promise.withResolvers() }
  mailSession.mockClear()
  sessionChanged.mockClear()
})
afterEach(() => service.stop())

test("a signed-in user is known after a restart, and the desktop process holds the token", async () => {
  const { user, error } = await openWindow().signInPassword(CAMILLE.email, CAMILLE.password)
  expect({ error, email: user?.email }).toEqual({ error: null, email: CAMILLE.email })
  expect(sessionChanged).toHaveBeenCalledOnce()

  const restarted = openWindow()
  const token = await restarted.accessToken()
  expect(service.accounts.sessionOf(`Bearer ${token}`).account.email).toBe(CAMILLE.email)
  expect((await restarted.currentUser())?.id).toBe(user?.id)
  expect(mailSession).toHaveBeenLastCalledWith(token)
})

test.each([
  ["a wrong password", () => {}, "Email ou mot de passe incorrect."],
  [
    "a service in trouble",
    () => (service.state.failure = 503),
    "Le service de connexion Orvel rencontre une erreur. Réessayez dans un instant.",
  ],
  [
    "no network",
    () => (network.up = false),
    "Service d’authentification injoignable. Vérifiez votre connexion.",
  ],
])("%s refuses the sign-in in French", async (_, arrange, error) => {
  // A wrong password needs no arrangement, since the sign-in below uses one in every case.
  arrange()
  expect(await openWindow().signInPassword(CAMILLE.email, "autre")).toEqual({ user: null, error })
  expect(sessionChanged).not.toHaveBeenCalled()
})

test("without a network an ended token is a network failure, the session stays, and serves again when it is back", async () => {
  // A negative lifetime makes the token of the sign-in already ended, so the next read has to
  // renew it. The hour set afterwards applies to the renewed token.
  service.accounts.setAccessTokenSeconds(-1)
  const page = openWindow()
  await page.signInPassword(CAMILLE.email, CAMILLE.password)
  service.accounts.setAccessTokenSeconds(3_600)
  network.up = false

  const startedAt = Date.now()
  await expect(page.accessToken()).rejects.toThrow(TypeError)
  // The second read shows that the first failure neither dropped the session nor left the page
  // stuck.
  await expect(page.accessToken()).rejects.toThrow(TypeError)
  // Nobody waits as long as for an answer that may still come.
  expect(Date.now() - startedAt).toBeLessThan(6_000)
  expect((await page.currentUser())?.email).toBe(CAMILLE.email)

  network.up = true
  // The network is up before the wait ends, or the retry would fail again. The renewal then runs
  // on its own, hence the polling.
  network.back.resolve()
  await vi.waitFor(async () => {
    const token = await page.accessToken()
    expect(service.accounts.sessionOf(`Bearer ${token}`).account.email).toBe(CAMILLE.email)
  })
})

test("a token near its end still serves while its renewal waits for the network", async () => {
  // Thirty seconds are close enough to the end to call for a renewal, yet the token is still valid
  // and is given when the renewal cannot go out.
  service.accounts.setAccessTokenSeconds(30)
  const page = openWindow()
  await page.signInPassword(CAMILLE.email, CAMILLE.password)
  network.up = false
  expect(await page.accessToken()).toBeTruthy()
})

test("a session that the service ended gives no token and is forgotten, and the page is told", async () => {
  service.accounts.setAccessTokenSeconds(-1)
  const page = openWindow()
  await page.signInPassword(CAMILLE.email, CAMILLE.password)
  // The service itself now refuses the renewal: the read answers `undefined`, where a lost network
  // would make it reject.
  service.accounts.closeAll()
  expect(await page.accessToken()).toBeUndefined()
  expect(await page.currentUser()).toBeUndefined()
  expect(sessionEnded).toHaveBeenCalledOnce()
})

test.each([
  ["with a fresh token", 3_600],
  ["with an ended one", -1],
])("signing out without a network ends the session on this computer, %s", async (_, seconds) => {
  service.accounts.setAccessTokenSeconds(seconds)
  const page = openWindow()
  await page.signInPassword(CAMILLE.email, CAMILLE.password)
  network.up = false
  // With the ended token this read fails and may leave a renewal waiting, which the sign-out then
  // has to overrule.
  await page.accessToken().catch(() => undefined)

  await page.signOut()
  expect(mailSession).toHaveBeenLastCalledWith(null)
  // Once for the sign-in, once for the sign-out.
  expect(sessionChanged).toHaveBeenCalledTimes(2)
  expect(await page.accessToken()).toBeUndefined()

  // What the sign-out left behind must not touch the next session.
  network.up = true
  network.back.resolve()
  service.accounts.setAccessTokenSeconds(3_600)
  await page.signInPassword(CAMILLE.email, CAMILLE.password)
  // Leaves time for a late retry of the old session to do its harm, if it could.
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(await page.accessToken()).toBeTruthy()
})

test("a token read across a sign-out answers nothing", async () => {
  const page = openWindow()
  await page.signInPassword(CAMILLE.email, CAMILLE.password)
  // Not awaited: the read notes the sign-out count first, then `signOut` raises it at once, so the
  // read finds another count and drops its token.
  const reading = page.accessToken()
  const leaving = page.signOut()
  expect(await reading).toBeUndefined()
  await leaving
})

test("a failing mail session neither blocks a token nor a sign-out", async () => {
  const page = openWindow()
  await page.signInPassword(CAMILLE.email, CAMILLE.password)
  mailSession.mockRejectedValue(new Error("Session Orvel invalide."))
  expect(await page.accessToken()).toBeTruthy()
  // The caller learns of the failure, but the session is dropped all the same, as the next read
  // shows.
  await expect(page.signOut()).rejects.toThrow("Session Orvel invalide.")
  expect(await page.accessToken()).toBeUndefined()
  // `mockClear` keeps an implementation, so the rejection would otherwise last beyond this test.
  mailSession.mockResolvedValue()
})
