/*
 * Checks through the real route that accepting the same terms twice returns the first proof, while
 * another version gets its own.
 */
import { expect, test } from "vitest"
import { startTestService } from "#backend/testing/testService.ts"

test("the first proof of each version stands", async () => {
  const { call } = await startTestService()
  const accept = async (version: string) => (await call("POST", "/api/user/cgu-accept", { version })).body
  const first = await accept("2026-01")
  // Lets the clock move on, since a second record made in the same millisecond could show the same
  // time and hide the mistake.
  await new Promise((resolve) => setTimeout(resolve, 2))
  expect(await accept("2026-01")).toEqual(first)
  expect((await accept("2026-06")).accepteeLe).not.toBe(first.accepteeLe)
})
