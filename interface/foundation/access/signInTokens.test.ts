/*
 * Checks which token is found in a pasted text and which firm in an access token, including input
 * that cannot be parsed, which must give undefined rather than throw.
 */
import { expect, test } from "vitest"
import { tenantIdFromToken, tokenFromPastedLink } from "./signInTokens.ts"

test.each([
  ["482913", undefined],
  [" https://orvel.example/confirmer?token_hash=abc&type=signup ", "abc"],
  ["HTTPS://orvel.example/?token=def", "def"],
  ["https://orvel.example/confirmer#token_hash=ghi&type=signup", "ghi"],
  ["https://orvel.example/confirmer", undefined],
  ["https://[", undefined],
])("%s carries the token %s", (text, token) => {
  expect(tokenFromPastedLink(text)).toBe(token)
})

test.each([
  [{ app_metadata: { tenant_id: "cabinet-Éléonore" } }, "cabinet-Éléonore"],
  [{ app_metadata: {} }, undefined],
  [{}, undefined],
])("the payload %o names the firm %s", (payload, tenantId) => {
  // Encoded as in a real token, without padding; the accented letters fail if the bytes are not
  // decoded as UTF-8.
  const encoded = Buffer.from(JSON.stringify(payload)).toString("base64url")
  expect(tenantIdFromToken(`x.${encoded}.y`)).toBe(tenantId)
  expect(tenantIdFromToken("illisible")).toBeUndefined()
})
