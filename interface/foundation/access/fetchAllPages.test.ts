// @vitest-environment happy-dom
import { expect, test, vi } from "vitest"
import { fetchAllPages } from "./fetchAllPages.ts"

/**
 * What `page` returns is spread last, so it can replace the default list of 100 items as well as
 * add a pagination.
 */
function serving(page: (number: number) => object) {
  const fetch = vi.fn(async (address: string) => {
    const number = Number(new URL(address).searchParams.get("page"))
    return Response.json({ faits: Array(100).fill(number), ...page(number) })
  })
  vi.stubGlobal("fetch", fetch)
  return fetch
}

// With a total of 250 the reading has 100, 200, then 300 items, and stops after page 3. A server
// that always announces more is cut off at page 20 as incomplete, but an empty page ends the list
// as complete.
test.each<[string, (number: number) => object, number, boolean]>([
  ["no pagination", () => ({}), 1, true],
  ["a total alone", () => ({ pagination: { total: 250 } }), 3, true],
  ["the last page says so", (page) => ({ pagination: { hasMore: page < 20 } }), 20, true],
  ["more than can be read", () => ({ pagination: { hasMore: true } }), 20, false],
  ["an empty page", (page) => ({ pagination: { hasMore: true }, ...(page === 2 && { faits: [] }) }), 2, true],
])("%s", async (_, page, pages, complet) => {
  const fetch = serving(page)
  const read = await fetchAllPages("/api/moex/memory?projectId=p", "faits")
  expect([fetch.mock.calls.length, read.complet]).toEqual([pages, complet])
  expect(fetch.mock.calls[0]![0]).toMatch(/\/api\/moex\/memory\?projectId=p&page=1&limit=100$/)
})

test("an answer without the list is a failure, not an empty list", async () => {
  // JSON drops an `undefined` property, so the page arrives without its list.
  serving(() => ({ faits: undefined }))
  await expect(fetchAllPages("/api/x", "faits")).rejects.toThrow("réponse inattendue")
})
