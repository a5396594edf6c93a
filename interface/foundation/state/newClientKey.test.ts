/*
 * Checks both forms of key: the UUID, then, with `crypto` stubbed empty, the time in milliseconds
 * followed by random characters.
 */
import { afterEach, expect, test, vi } from "vitest"
import { newClientKey } from "./newClientKey.ts"

afterEach(() => vi.unstubAllGlobals())

test("a key is new each time, also on a page that is given no UUID", () => {
  expect(newClientKey()).toMatch(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/)
  vi.stubGlobal("crypto", {})
  // Keys made this fast can share their millisecond, leaving the random part to tell them apart.
  const keys = Array.from({ length: 50 }, newClientKey)
  expect(keys.every((key) => /^\d{13}-[\da-z]{1,10}$/.test(key))).toBe(true)
  expect(new Set(keys).size).toBe(50)
})
