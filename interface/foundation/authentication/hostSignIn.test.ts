// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { installAuthUserRoute } from "./authUserRoute.ts"
import { hostSignIn } from "./hostSignIn.ts"

/**
 * One mock serves the whole file; the tests give it an answer and read back its calls.
 */
const send = vi.fn<typeof fetch>()

beforeEach(() => {
  vi.stubGlobal("fetch", send)
  // The failures provoked below are logged by the code under test, so the console is silenced.
  vi.spyOn(console, "warn").mockImplementation(() => undefined)
  vi.spyOn(console, "error").mockImplementation(() => undefined)
  document.cookie = "orvel-csrf-token=preuve; path=/"
  // Stands for the cached sign-in state: whether this entry is still there tells if the cache was
  // cleared.
  localStorage.setItem("host_auth", "1")
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  // Drops the recorded calls and the answer, which would otherwise leak into the next test's
  // expectations.
  send.mockReset()
})

const login = () => hostSignIn.login({ username: "camille", password: "x", remember: true })

// Columns: status, whether a CSRF cookie exists, expected code, whether the cache is to be
// cleared. The two 400 rows differ only in the cookie: the same refusal is put down to stale data
// when no token was there. The 200 row carries `success: false`, so a good status alone does not
// sign in.
test.each([
  [401, true, "invalidCredentials", false],
  [403, true, "csrfError", true],
  [429, true, "tooManyAttempts", false],
  [502, true, "serverError", false],
  [400, true, "unknown", false],
  [400, false, "csrfError", true],
  [200, true, "unknown", false],
])("a host answering %i, with a proof: %s, gives %s", async (status, hasProof, code, cleared) => {
  // A cookie is removed by setting it again with an expiry in the past.
  if (!hasProof) document.cookie = "orvel-csrf-token=; expires=Thu, 01 Jan 1970 00:00:00 GMT; path=/"
  send.mockResolvedValue(Response.json({ success: false }, { status }))
  const answer = await login()
  expect(answer).toMatchObject({ success: false, code })
  expect("shouldClearCache" in answer && answer.shouldClearCache === true).toBe(cleared)
  // Without a token, login clears the cache before it sends anything, so the entry would say
  // nothing about the answer.
  if (hasProof) expect(localStorage.getItem("host_auth")).toBe(cleared ? null : "1")
})

// At 502 the unreadable body is ignored and the status decides. At 200 the parse error reaches
// login, which reports stale data and clears the cache.
test.each([
  [502, "serverError", "1"],
  [200, "csrfError", null],
])("a host answering %i with a page in place of a record gives %s", async (status, code, left) => {
  send.mockResolvedValue(new Response("<html>", { status }))
  expect(await login()).toMatchObject({ code })
  expect(localStorage.getItem("host_auth")).toBe(left)
})

test("the proof goes with every request that changes something", async () => {
  const user = { id: "1" }
  // Builds a new response for each call, because a response body can be read only once.
  send.mockImplementation(async () => Response.json({ success: true, user }))
  expect(await login()).toEqual({ success: true, user })
  await hostSignIn.logout()
  expect(send.mock.calls.map(([path, init]) => [path, JSON.parse(init!.body as string)])).toEqual([
    ["/login", { username: "camille", password: "x", remember: true, _csrf: "preuve" }],
    ["/logout", { _csrf: "preuve" }],
  ])
})

test("without a network the sign-in says so and the sign-out still ends", async () => {
  send.mockRejectedValue(new TypeError("Failed to fetch"))
  expect(await login()).toMatchObject({ code: "networkError" })
  expect(await hostSignIn.currentUser(new AbortController().signal)).toBeNull()
  // An aborted request gives undefined, "no answer", where the failed one above gives null,
  // "nobody signed in".
  expect(await hostSignIn.currentUser(AbortSignal.abort())).toBeUndefined()
  await hostSignIn.logout()
})

test("the page answers who is signed in, and only that", async () => {
  send.mockResolvedValue(new Response("réseau"))
  installAuthUserRoute()
  // The query string must not prevent the match, while the longer path `/api/auth/users` below
  // must go through to the network.
  const answer = await window.fetch("/api/auth/user?x=1")
  expect(await answer.json()).toMatchObject({ success: true, user: { id: "local-owner" } })
  expect(send).not.toHaveBeenCalled()
  expect(await (await window.fetch("/api/auth/users")).text()).toBe("réseau")
})
