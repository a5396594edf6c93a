import { randomBase36 } from "../state/randomText.ts"

/** The key a page gives a record it is creating, so that sending it twice creates it once. */
export function newLocalKey(): string {
  return `cle-${Date.now().toString(36)}-${randomBase36(8)}`
}
