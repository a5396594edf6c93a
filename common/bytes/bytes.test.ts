/*
 * Checks Base64 and SHA-256 against Node's own results on random bytes. The length makes 30 full
 * slices of 32,768 and a rest of 16,961, so the joins between slices are tested too.
 */
import { createHash, randomBytes } from "node:crypto"
import { expect, test } from "vitest"
import { decodeBase64, encodeBytesBase64 } from "./base64.ts"
import { sha256Hex } from "./sha256.ts"

test("a file larger than a call's arguments goes to Base64 and back", async () => {
  const bytes = new Uint8Array(randomBytes(1_000_001))
  const text = encodeBytesBase64(bytes)
  expect(text).toBe(Buffer.from(bytes).toString("base64"))
  expect(Buffer.from(decodeBase64(text)).equals(bytes)).toBe(true)
  expect(await sha256Hex(bytes)).toBe(createHash("sha256").update(bytes).digest("hex"))
})
