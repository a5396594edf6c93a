/*
 * Checks which strategy a request is given, then runs both strategies against a cache kept in a
 * Map and a network that answers or fails as told. The bodies tell the sources apart: "neuf" comes
 * from the network, "page" and "ancien" from the cache.
 */
import { expect, test } from "vitest"
import { networkFirst, staleWhileRevalidate, strategyFor, type PageCache } from "./pageCache.ts"

const ORIGIN = "https://chantier.test"

test.each([
  [{ url: "/", mode: "navigate" }, networkFirst],
  [{ url: "/assets/a.js", destination: "script" }, networkFirst],
  [{ url: "/pwa/icon-192.png", destination: "image" }, staleWhileRevalidate],
  [{ url: "/api/health", mode: "navigate" }, undefined],
  [{ url: "/qr-login", mode: "navigate" }, undefined],
  [{ url: "/data.json", destination: "" }, undefined],
  [{ url: "/", mode: "navigate", method: "POST" }, undefined],
  [{ url: "https://autre.test/a.js", destination: "script" }, undefined],
] as const)("%j", (request, strategy) => {
  // A plain object with the four fields that strategyFor reads; each row overrides only what
  // matters to it.
  const asked = { method: "GET", mode: "no-cors", destination: "", ...request } as Request
  // A relative address is resolved against ORIGIN while a full one keeps its own, which is how the
  // last row comes from elsewhere. Strategies are compared as functions, by identity.
  expect(strategyFor({ ...asked, url: new URL(request.url, ORIGIN).href }, ORIGIN)).toBe(strategy)
})

function keeping(entries: Record<string, string>) {
  const kept = new Map(Object.entries(entries))
  const cache: PageCache = {
    async match(request) {
      // The host page is looked up by a string and the others by a request, so both come down to
      // one text key.
      const text = kept.get(typeof request === "string" ? request : request.url)
      return text === undefined ? undefined : new Response(text)
    },
    async put(request, response) {
      kept.set(request.url, await response.text())
    },
  }
  return { kept, cache }
}

const online = (status: number) => async () => new Response("neuf", { status })
const offline = () => Promise.reject(new TypeError("Failed to fetch"))
const script = new Request(`${ORIGIN}/a.js`)

test("the network comes first; without it, what was kept, else the host page", async () => {
  const { cache, kept } = keeping({ "./index.html": "page" })
  const text = async (fetch: () => Promise<Response>) => (await networkFirst(script, { cache, fetch })).text()
  expect(await text(offline)).toBe("page")
  // A 500 is still an answer: it is shown as it is, but not kept.
  expect(await text(online(500))).toBe("neuf")
  expect(kept.has(script.url)).toBe(false)
  await text(online(200))
  // Now that a copy of the script is kept, it is preferred to the host page.
  expect(await text(offline)).toBe("neuf")
  expect((await networkFirst(script, { cache: keeping({}).cache, fetch: offline })).type).toBe("error")
})

test("an image is shown as it was kept, and renewed behind", async () => {
  const { cache, kept } = keeping({ [script.url]: "ancien" })
  const shown = await staleWhileRevalidate(script, { cache, fetch: online(200) })
  expect(await shown.text()).toBe("ancien")
  // The renewal is not awaited by the strategy, so the test gives it a turn to reach the cache.
  await new Promise((resolve) => setTimeout(resolve))
  expect(kept.get(script.url)).toBe("neuf")
})
