/*
 * Checks that prepare settles on a twenty-million-letter string instead of failing on its length.
 */
import { expect, test } from "vitest"
import { createBytesServer } from "./bytesServer.ts"

test("takes the text of a long printed document, whose letters nobody could list", async () => {
  await expect(createBytesServer().prepare("A".repeat(20_000_000))).resolves.toBeUndefined()
})
