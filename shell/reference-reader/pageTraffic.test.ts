/*
 * Drives the bounds of a page's traffic with made-up fetches and no network, through the same
 * `answer` that a page would call.
 */
import { expect, it } from "vitest"
import type { PageRequest } from "#runtime/reading/hiddenPage.ts"
import { textAnswer } from "./fetchPage.ts"
import { createPageTraffic } from "./pageTraffic.ts"

const REQUEST: PageRequest = { url: "https://exemple.fr/image", method: "GET", isPage: false }
const { signal } = new AbortController()

it("gives a page a hundred things", async () => {
  let fetched = 0
  const traffic = createPageTraffic(async () => {
    fetched += 1
    return textAnswer(200, "")
  }, signal)
  const answers = await Promise.all(Array.from({ length: 150 }, () => traffic.answer(REQUEST)))
  // The first 100 requests reach the fetch; the other 50 are answered 502 without it, and count as
  // missing.
  expect(fetched).toBe(100)
  expect(traffic.missing()).toBe(50)
  expect(answers.at(-1)).toEqual(textAnswer(502, "Ressource indisponible"))
})

it("ends every fetch once the page has received 20 MiB", async () => {
  const traffic = createPageTraffic(async ({ url }, fetching, onBytes) => {
    if (url === "lent") {
      return new Promise((_resolve, reject) => {
        fetching.addEventListener("abort", () => reject(fetching.reason))
      })
    }
    onBytes(5 * 1024 * 1024)
    return textAnswer(200, "")
  }, signal)
  const slow = traffic.answer({ ...REQUEST, url: "lent" })
  const statuses = []
  for (let count = 0; count < 6; count += 1) statuses.push((await traffic.answer(REQUEST)).status)
  // Four pieces of 5 MiB make exactly 20, which is still allowed. The fifth goes over and aborts
  // the shared signal, so the sixth isn't fetched.
  expect(statuses).toEqual([200, 200, 200, 200, 502, 502])
  // The slow fetch received nothing itself, but shares that signal.
  expect((await slow).status).toBe(502)
})
