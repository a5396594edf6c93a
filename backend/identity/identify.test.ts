/*
 * Drives createIdentify with a fake fetch and a clock that the tests move by hand, so that the
 * number of fetches shows when a token is asked about again. setUp builds both and hands out
 * tokens whose payload carries only an expiry. The cases cover reuse of an answer, the statuses of
 * refusals and a missing token.
 */
import { expect, test, vi } from "vitest"
import { createIdentify } from "./identify.ts"

const environment = {
  NEXT_PUBLIC_SUPABASE_URL: "https://identite.exemple",
  NEXT_PUBLIC_SUPABASE_ANON_KEY: "anonymous",
}
const START = Date.parse("2026-03-02T08:00:00Z")

const account = {
  id: "u1",
  email: "a@exemple.fr",
  app_metadata: { tenant_id: "firm", role: "admin" },
  user_metadata: { name: "Anne" },
}

function setUp(answer: () => Response | Promise<Response>) {
  const clock = { seconds: 0 }
  const fetch = vi.fn(async (..._: Parameters<typeof globalThis.fetch>) => answer())
  const identify = createIdentify({ environment, fetch, now: () => new Date(START + clock.seconds * 1000) })
  // The expiry counts from START, not from the moved clock, so the same argument gives the same
  // token, and thus the same cache entry, at any time.
  const withToken = (livesSeconds: number) => {
    const claims = Buffer.from(JSON.stringify({ exp: START / 1000 + livesSeconds })).toString("base64url")
    return identify(new Headers({ authorization: `Bearer head.${claims}.signature` }))
  }
  return { clock, fetch, identify, withToken }
}

test("a checked token is believed for a minute, and never past its end", async () => {
  const { clock, fetch, withToken } = setUp(() => Response.json(account))
  // The second call finds the promise of the first, stored before it settles, so one fetch serves
  // both.
  const [user] = await Promise.all([withToken(3600), withToken(3600)])
  expect(user).toEqual({
    id: "u1",
    tenant: "firm",
    name: "Anne",
    email: "a@exemple.fr",
    isAdministrator: true,
  })
  expect(fetch).toHaveBeenCalledOnce()
  expect(String(fetch.mock.calls[0]![0])).toBe("https://identite.exemple/auth/v1/user")
  clock.seconds = 61
  await withToken(3600)
  expect(fetch).toHaveBeenCalledTimes(2)
  // Asked at 61 s, this token is kept until 70 s, its own end, rather than 121 s; at 71 s it takes
  // a fourth fetch.
  await withToken(70)
  clock.seconds = 71
  await withToken(70)
  expect(fetch).toHaveBeenCalledTimes(4)
})

test.each<[string, () => Response | Promise<Response>, number]>([
  ["a refused token", () => new Response(null, { status: 403 }), 401],
  ["a service out of reach", () => Promise.reject(new TypeError("fetch failed")), 503],
  ["a service in trouble", () => new Response(null, { status: 502 }), 503],
  ["an account without a firm", () => Response.json({ id: "u2" }), 403],
])("%s is refused with %i, and asked about again", async (_, answer, status) => {
  const { fetch, withToken } = setUp(answer)
  for (let attempt = 0; attempt < 2; attempt++)
    await expect(withToken(3600)).rejects.toMatchObject({ status })
  // A rejected answer is dropped from the cache, so the second attempt fetches anew.
  expect(fetch).toHaveBeenCalledTimes(2)
})

test("a call without a token must sign in", async () => {
  const { identify } = setUp(() => Response.json(account))
  await expect(identify(new Headers())).rejects.toMatchObject({ status: 401 })
})
