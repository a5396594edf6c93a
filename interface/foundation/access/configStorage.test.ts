// @vitest-environment happy-dom
import { expect, test, vi } from "vitest"
import { ConfigStorage, createConfigStorage } from "./configStorage.ts"
import { safeStorage } from "../storage/safeStorage.ts"

test("preferences are kept as JSON and cleared without touching anything else", async () => {
  localStorage.setItem("autre", "1")
  await ConfigStorage.set("theme", "dark")
  await ConfigStorage.set("zoom", 1.1)
  expect(await ConfigStorage.get("theme")).toBe("dark")
  await ConfigStorage.set("theme", null)
  expect(await ConfigStorage.get("theme")).toBeUndefined()
  await ConfigStorage.clear()
  // `zoom` was still stored and went with the prefix; `autre` does not carry it and stays.
  expect({ ...localStorage }).toEqual({ autre: "1" })
})

test("an unreadable preference counts as absent, and a refused one is told", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined)
  // `set` would have stored the word with its JSON quotes. Bare, it does not parse, so `get` warns
  // with the unprefixed key and answers `undefined`.
  localStorage.setItem("__orvel_config:theme", "dark")
  expect(await ConfigStorage.get("theme")).toBeUndefined()
  expect(warn).toHaveBeenCalledWith("[configuration] préférence illisible :", "theme")

  // The exception of a full storage reaches the caller as the French error that `set` throws when
  // the storage reports a failure.
  const refused = createConfigStorage(
    safeStorage(() => {
      throw new DOMException("full", "QuotaExceededError")
    }),
  )
  await expect(refused.set("theme", "dark")).rejects.toThrow("n’a pas pu être enregistré")
})
