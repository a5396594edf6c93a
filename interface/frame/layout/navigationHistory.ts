import { pageKey } from "./pageKey.ts"

const NAV_HISTORY_LIMIT = 50

/** The places visited in this window, and where among them the user stands. */
export interface NavigationHistory {
  entries: readonly string[]
  index: number
}

/** How the window came to a place, as the router tells it; `POP` is also the browser's own way back and forward. */
export type Arrival = "PUSH" | "REPLACE" | "POP"

function pageOf(location: string): string {
  const [path = "", query = ""] = location.split("?", 2)
  return pageKey(path, query)
}

export function visit(history: NavigationHistory, location: string, arrival: Arrival): NavigationHistory {
  const current = history.entries[history.index]
  if (current === location) return history
  if (arrival === "POP")
    for (const stepped of [step(history, -1), step(history, 1)])
      if (stepped && stepped.entries[stepped.index] === location) return stepped
  // A place reached through a redirect takes its place: going back to it would lead here again.
  const isRedirect = arrival === "REPLACE" && current !== undefined && pageOf(current) !== pageOf(location)
  const kept = history.entries.slice(0, history.index + (isRedirect ? 0 : 1))
  const entries = [...kept, location].slice(-NAV_HISTORY_LIMIT)
  return { entries, index: entries.length - 1 }
}

/** One step back (-1) or forward (1); nothing at either end. */
export function step(history: NavigationHistory, by: -1 | 1): NavigationHistory | null {
  const index = history.index + by
  return index in history.entries ? { ...history, index } : null
}
