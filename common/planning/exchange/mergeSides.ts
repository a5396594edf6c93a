import type { PlanningContent } from "../planning.ts"

/** The three contents of a merge: what both windows started from, this window's, and the one saved elsewhere. */
export interface MergeSides {
  base: PlanningContent
  mine: PlanningContent
  saved: PlanningContent
}

/** Equal as stored values, whatever the order of the keys; a missing value is null. */
export function sameValue(a: unknown, b: unknown): boolean {
  if ((a ?? null) === (b ?? null)) return true
  if (typeof a !== "object" || typeof b !== "object" || !a || !b) return false
  const [left, right] = [a, b] as Record<string, unknown>[]
  return [...Object.keys(a), ...Object.keys(b)].every((key) => sameValue(left![key], right![key]))
}
