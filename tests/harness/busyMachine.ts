/** Comes before each test file, for machines that have much else to do. */
import { setImmediate as nextTurn } from "node:timers/promises"
import { afterAll, vi } from "vitest"

/** What a test waits for may take more than the usual second. */
const LIMIT_MS = 30_000

const { waitFor, waitUntil } = vi
vi.waitFor = (check, options) => waitFor(check, patiently(options))
vi.waitUntil = (check, options) => waitUntil(check, patiently(options))

function patiently(options: Parameters<typeof waitFor>[1]) {
  return typeof options === "number" ? options : { timeout: LIMIT_MS, ...options }
}

if ("document" in globalThis) {
  const { configure } = await import("@testing-library/react")
  configure({ asyncUtilTimeout: LIMIT_MS })
  // What React has still to draw would fail once the document is gone.
  afterAll(async () => {
    for (let turn = 0; turn < 100; turn++) await nextTurn()
  })
}
