import { randomBase36 } from "./randomText.ts"

/** The key of one creation request: the backend makes the record once, however often the request comes. */
export function newClientKey(): string {
  // A browser offers no UUID to a page served without encryption.
  return globalThis.crypto?.randomUUID?.() ?? `${Date.now()}-${randomBase36(10)}`
}
