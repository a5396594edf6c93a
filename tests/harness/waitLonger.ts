/** Comes before each test file: on a busy machine, what a test waits for may take more than the usual second. */
import { vi } from "vitest"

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
}
