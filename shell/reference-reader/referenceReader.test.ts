/*
 * Starts the reader with a made-up render and speaks to it over HTTP, as the backend does, with
 * the port and secret it gives out. The tests cover who is answered, how failures are told, how
 * many pages are read at once and for how long, and what happens when the caller leaves. No
 * browser is opened.
 */
import { request } from "node:http"
import { expect, it, onTestFinished, vi } from "vitest"
import { createReferenceReader } from "./index.ts"
import type { RenderReference } from "./serveReferences.ts"

const PAGE = {
  html: "<p>DTU 43.1</p>",
  finalUrl: "https://exemple.fr/",
  status: 200,
  incomplete: false,
  warnings: [],
}

async function startReader(render: RenderReference = async (url) => ({ ...PAGE, finalUrl: url })) {
  const reader = createReferenceReader(render)
  expect(reader.referenceEnv()).toEqual({})
  // Two starts at once share one promise, hence one server and one secret.
  await Promise.all([reader.startReferenceBridge(), reader.startReferenceBridge()])
  const { ORVEL_REFERENCE_PORT: port, ORVEL_REFERENCE_SECRET: secret } = reader.referenceEnv()
  expect(secret).toMatch(/^[\da-f]{64}$/)
  // `change` is spread last and replaces whole fields: `headers: {}` removes the authorization
  // instead of adding to it.
  const post = (body: string, change: RequestInit & { path?: string } = {}) =>
    fetch(`http://127.0.0.1:${port}${change.path ?? "/reference"}`, {
      method: "POST",
      headers: { authorization: `Bearer ${secret}` },
      body,
      ...change,
    })
  return { post, port, secret: secret! }
}

const ask = (url: unknown) => JSON.stringify({ url })

it("answers the backend alone", async () => {
  const { post, secret } = await startReader()
  const authorization = `Bearer ${secret}`
  // The secret is judged before the path: without it, a wrong path gives 403 and not 404. An
  // `origin` header is refused even with the right secret. The zeros have the right length, the
  // upper-case variant doesn't.
  const cases: [number, Parameters<typeof post>[1]][] = [
    [200, {}],
    [403, { headers: {} }],
    [403, { headers: {}, path: "/ailleurs" }],
    [403, { headers: { authorization: `Bearer ${secret.toUpperCase()}é` } }],
    [403, { headers: { authorization: `Bearer ${"0".repeat(64)}` } }],
    [403, { headers: { authorization, origin: "null" } }],
    [404, { path: "/ailleurs" }],
    [404, { path: "/reference?" }],
    [404, { method: "GET", body: undefined }],
  ]
  for (const [status, change] of cases)
    expect([change, (await post(ask("https://exemple.fr/"), change)).status]).toEqual([change, status])
})

it.each([
  [ask("a".repeat(9000)), "Requête trop grande."],
  [ask("a".repeat(1_000_000)), "Requête trop grande."],
  [ask("a".repeat(4097)), "URL invalide."],
  [ask(12), "URL invalide."],
  ["null", "URL invalide."],
  ["{", /JSON/],
  [ask("https://panne.fr/"), "Le navigateur s’est arrêté."],
])("tells why it failed: %.30s", async (body, error) => {
  // This render always fails, but its message appears only for the last case; the others are
  // refused before it is called.
  const { post } = await startReader(() => Promise.reject(new Error("Le navigateur s’est arrêté.")))
  const answer = await post(body)
  expect(answer.status).toBe(422)
  expect(await answer.json()).toEqual({ error: expect.stringMatching(error) })
})

it("reads two pages at once, for 25 s at most", async () => {
  // Only these two are faked: the network goes on in real time while the test moves the limit
  // forward.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] })
  onTestFinished(() => void vi.useRealTimers())
  const signals: AbortSignal[] = []
  const { post } = await startReader((_url, signal) => {
    signals.push(signal)
    // Never settles, so that only the time limit can produce the answers.
    return new Promise(() => {})
  })
  const reading = [post(ask("https://a.fr/")), post(ask("https://b.fr/"))]
  // Both pages must be under way before the third request, or it could take one of the two places.
  await vi.waitUntil(() => signals.length === 2)
  expect((await post(ask("https://c.fr/"))).status).toBe(429)
  vi.advanceTimersByTime(25_000)
  for (const answer of reading)
    expect(await (await answer).json()).toEqual({ error: "Délai du navigateur dépassé." })
  expect(signals.every(({ aborted }) => aborted)).toBe(true)
  // The time limit frees the places even though the earlier renders never settled: another one can
  // start. Its answer isn't awaited, and its failure is ignored.
  void post(ask("https://d.fr/")).catch(() => {})
  await vi.waitUntil(() => signals.length === 3)
})

it("stops reading for a caller who left", async () => {
  let signal: AbortSignal | undefined
  const { port, secret } = await startReader((_url, given) => {
    signal = given
    return new Promise(() => {})
  })
  const call = request({
    port,
    method: "POST",
    path: "/reference",
    headers: { authorization: `Bearer ${secret}` },
  })
  // Destroying the request emits an error, which would be thrown if nobody listened.
  call.on("error", () => {})
  call.end(ask("https://exemple.fr/"))
  // The caller may leave only once the render has its signal, or there would be nothing to
  // observe.
  await vi.waitUntil(() => signal)
  call.destroy()
  await vi.waitUntil(() => signal?.aborted)
})
