/*
 * Checks the bounds put on the limit, the address asked for and the flattening of the converted
 * messages, with a fake `fetch`.
 */
import { expect, test, vi } from "vitest"
import { loadHistoryMessages } from "./loadHistoryMessages.ts"

test.each([
  [undefined, 200],
  [50_000, 10_000],
  [0, 1],
])("a limit of %s asks for %s messages", async (limit, asked) => {
  const fetch = vi.fn(async () => Response.json({ messages: ["a", "b"] }))
  // Doubling each message shows that the results are joined in order into one flat list.
  const toChat = (stored: unknown) => [stored, stored]
  const messages = await loadHistoryMessages("é/1", {
    baseUrl: "http://b",
    headers: {},
    toChat,
    limit,
    fetch,
  })
  expect(messages).toEqual(["a", "a", "b", "b"])
  // The slash of "é/1" must be encoded, or it would split the id into two path segments.
  expect(fetch).toHaveBeenCalledWith(`http://b/api/moex/conversations/%C3%A9%2F1?limit=${asked}`, {
    headers: {},
  })
})
