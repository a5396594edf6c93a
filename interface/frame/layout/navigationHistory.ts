import { pageKey } from "./pageKey.ts"

const NAV_HISTORY_LIMIT = 50

/** The places visited in this window, and where among them the user stands. */
export interface NavigationHistory {
  entries: readonly string[]
  index: number
}

function pageOf(location: string): string {
  const [path = "", query = ""] = location.split("?", 2)
  return pageKey(path, query)
}

/** A place that `replaced` another page was reached through a redirect: going back to that one would lead here again. */
export function visit(history: NavigationHistory, location: string, replaced = false): NavigationHistory {
  const current = history.entries[history.index]
  if (current === location) return history
  const isRedirect = replaced && current !== undefined && pageOf(current) !== pageOf(location)
  const kept = history.entries.slice(0, history.index + (isRedirect ? 0 : 1))
  const entries = [...kept, location].slice(-NAV_HISTORY_LIMIT)
  return { entries, index: entries.length - 1 }
}

/** One step back (-1) or forward (1); nothing at either end. */
export function step(history: NavigationHistory, by: -1 | 1): NavigationHistory | null {
  const index = history.index + by
  return index in history.entries ? { ...history, index } : null
}
