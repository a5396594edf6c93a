import { useDeferredValue } from "react"

/**
 * Draws a long list in two steps: what fits on a screen at once, and the whole right after, without holding anything up.
 * From then on it follows at once: what is chosen in it must not be that of the search before.
 */
export function useScreenfulFirst<Item>(items: readonly Item[], screenful: number): readonly Item[] {
  const isWhole = useDeferredValue(true, false)
  return isWhole ? items : items.slice(0, screenful)
}
