/*
 * Runs isAdmitted on hand-made headers under two rule sets built from one origin list. Without
 * tokens, a listed origin still needs a loopback host on the right port, and a call with no origin
 * needs same-origin fetch metadata or the shell secret. With tokens, the origin list is the only
 * check left.
 */
import { expect, test } from "vitest"
import { allowedOrigins, isAdmitted } from "./origins.ts"

const LIST = "http://localhost:3100,file://,http://localhost:5173,null"
const OURS = { host: "localhost:3100", origin: "file://" }

/**
 * The port must match the one in OURS.host: the whole `name:port` is compared, so another number
 * would refuse the rows expected to pass.
 */
const withoutTokens = {
  origins: allowedOrigins(LIST, false),
  shellSecret: "secret",
  openOnPort: 3100,
}
/**
 * An undefined port ends the check right after the origin, which is why a public host name passes
 * below.
 */
const withTokens = { ...withoutTokens, origins: allowedOrigins(LIST, true), openOnPort: undefined }

test.each<[string, boolean, Record<string, string>]>([
  ["our window", true, OURS],
  ["the development server of the pages", true, { ...OURS, origin: "http://localhost:5173" }],
  ["our window by address", true, { ...OURS, host: "127.0.0.1:3100" }],
  ["a sandboxed frame of any site", false, { ...OURS, origin: "null" }],
  ["another site", false, { ...OURS, origin: "https://exemple.fr" }],
  ["an origin that only begins like ours", false, { ...OURS, origin: "http://localhost:51734" }],
  ["a foreign name that leads to this machine", false, { ...OURS, host: "exemple.fr:3100" }],
  ["another port", false, { ...OURS, host: "localhost:80" }],
  ["an image of another site", false, { host: OURS.host, "sec-fetch-site": "cross-site" }],
  ["another program's page on this machine", false, { host: OURS.host, "sec-fetch-site": "same-site" }],
  ["a page served here", true, { host: OURS.host, "sec-fetch-site": "same-origin" }],
  ["the desktop process", true, { host: OURS.host, "x-orvel-shell": "secret" }],
  ["a program that guesses", false, { host: OURS.host, "x-orvel-shell": "secre" }],
  ["a program that says nothing", false, { host: OURS.host }],
])("without tokens, %s: %s", (_, isAllowed, headers) => {
  expect(isAdmitted(new Headers(headers), withoutTokens)).toBe(isAllowed)
})

test("no secret at all lets nobody in", () => {
  const callers = { ...withoutTokens, shellSecret: undefined }
  // With no origin sent, the call gets as far as the secret, where an empty or undefined side is
  // refused before any comparison.
  expect(isAdmitted(new Headers({ host: OURS.host, "x-orvel-shell": "" }), callers)).toBe(false)
})

test.each([
  ["null", true],
  ["https://exemple.fr", false],
])("with tokens, the list alone decides on origin %s", (origin, isAllowed) => {
  expect(isAdmitted(new Headers({ host: "orvel.exemple.fr", origin }), withTokens)).toBe(isAllowed)
})
