/*
 * Keeps the latest search keywords in local storage, newest first, without duplicates and up to a
 * fixed number.
 */
import { RECENT_KEYWORDS_MAX } from "#interface/foundation/conversations/historySearch.tsx"
import { RECENT_KEYWORDS_KEY } from "#interface/foundation/state/storageKeys.ts"
import { localStore } from "#interface/foundation/storage/safeStorage.ts"

export function readRecentKeywords(): string[] {
  const stored = localStore.getJson(RECENT_KEYWORDS_KEY)
  // Stored data may have any shape: what is not a list counts as empty, and entries that are not
  // filled strings are dropped.
  if (!Array.isArray(stored)) return []
  return stored
    .filter((keyword): keyword is string => typeof keyword === "string" && keyword.trim() !== "")
    .slice(0, RECENT_KEYWORDS_MAX)
}

export function rememberKeyword(keyword: string): void {
  const before = readRecentKeywords()
  if (before[0] === keyword) return
  // A known keyword moves to the front: with a, b, c stored, remembering c gives c, a, b.
  const others = before.filter((known) => known !== keyword)
  localStore.setJson(RECENT_KEYWORDS_KEY, [keyword, ...others].slice(0, RECENT_KEYWORDS_MAX))
}
