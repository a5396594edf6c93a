// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { holdReadOnlyModule } from "../rights/readOnlyModuleGuard.ts"
import { authFetch, authHeaders } from "./authFetch.ts"
import { backendUrlOfPort } from "./backendBaseUrl.ts"
import { hostedAuthModule } from "./hostedAuth.ts"
import { onSessionExpired, SessionExpiredError, takeSessionExpiredNotice } from "./sessionExpiry.ts"

const send = vi.fn<typeof fetch>(async () => new Response("{}"))

beforeEach(() => vi.stubGlobal("fetch", send))
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  // `mockClear` drops the recorded calls and keeps the answer, so each test counts its own
  // requests.
  send.mockClear()
  delete window.orvelDesktop
})

function signedIn(token: string | undefined) {
  // An empty bridge is enough: `authHeaders` only asks whether there is one, and the token comes
  // from the spy below.
  window.orvelDesktop = {} as typeof window.orvelDesktop
  vi.spyOn(hostedAuthModule, "isHostedAuthConfigured").mockReturnValue(true)
  vi.spyOn(hostedAuthModule, "accessToken").mockResolvedValue(token)
}

const sentHeaders = () => new Headers(send.mock.calls[0]![1]?.headers)

// Only an integer number from 1 to 65535 is kept. 0 and 65536 lie just outside, and the string
// "3101" is not converted, so they all fall back to 3100.
test.each([
  [3101, "http://localhost:3101"],
  [0, "http://localhost:3100"],
  [65536, "http://localhost:3100"],
  [3100.5, "http://localhost:3100"],
  ["3101", "http://localhost:3100"],
  [undefined, "http://localhost:3100"],
])("the backend of port %o is %s", (port, address) => {
  expect(backendUrlOfPort(port)).toBe(address)
})

test("a call carries the user's token, unless the caller gave its own", async () => {
  signedIn("jeton")
  await authFetch("http://localhost:3100/api/cr/1", { method: "PUT", headers: { "x-piece": "1" } })
  expect([sentHeaders().get("authorization"), sentHeaders().get("x-piece")]).toEqual(["Bearer jeton", "1"])

  // `sentHeaders` reads the first recorded call, so the earlier one has to go.
  send.mockClear()
  await authFetch("http://localhost:3100/api/cr/1", { headers: { Authorization: "Bearer autre" } })
  expect(sentHeaders().get("authorization")).toBe("Bearer autre")
})

test("without hosted sign-in, or with the cookie of a browser, a call goes as it is", async () => {
  await authFetch("/api/cr/1")
  signedIn(undefined)
  // Without the bridge `authHeaders` answers before it asks for a token; with it, the missing
  // token would make this call reject.
  delete window.orvelDesktop
  await authFetch("/api/cr/1")
  expect(send.mock.calls).toEqual([
    ["/api/cr/1", undefined],
    ["/api/cr/1", undefined],
  ])
  expect(await authHeaders()).toEqual({})
})

test("without a token nothing is sent, the page is told, and the notice is given once", async () => {
  signedIn(undefined)
  const expired = vi.fn<() => void>()
  const stop = onSessionExpired(expired)
  await expect(authFetch("/api/cr/1")).rejects.toThrow(SessionExpiredError)
  stop()
  expect(send).not.toHaveBeenCalled()
  expect(expired).toHaveBeenCalledOnce()
  expect(takeSessionExpiredNotice()).toMatch(/^Votre session a expiré/)
  expect(takeSessionExpiredNotice()).toBeUndefined()
})

test("a write to a module held read-only is refused here, even without a token, until the last zone has gone", async () => {
  signedIn(undefined)
  const releases = [holdReadOnlyModule("journal"), holdReadOnlyModule("journal")]
  // The lower-case method shows that the guard recognises a write whatever the case.
  const write = () => authFetch("/api/operation/42/journal/notes", { method: "post" })
  // The guard runs before the token is read, so the answer is a 403 and not a
  // `SessionExpiredError`.
  const answer = await write()
  expect([answer.status, await answer.json()]).toEqual([
    403,
    expect.objectContaining({ code: "LECTURE_SEULE" }) as unknown,
  ])

  signedIn("jeton")
  await authFetch("/api/operation/42/journal/notes")
  await authFetch("/api/operation/42/reserves", { method: "POST" })
  // Both went out: a read of the held module, and a write to another module.
  expect(send).toHaveBeenCalledTimes(2)

  releases[0]!()
  // Releasing the same hold again must not count for the other one, or the next write would pass
  // while a zone still holds the module.
  releases[0]!()
  expect((await write()).status).toBe(403)
  releases[1]!()
  expect((await write()).status).toBe(200)
})
