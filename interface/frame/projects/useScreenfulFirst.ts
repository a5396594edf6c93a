import { useDeferredValue } from "react"

/** Draws a long list in two steps: what fits on a screen at once, and the whole right after, without holding anything up. */
export function useScreenfulFirst<Item>(items: readonly Item[], screenful: number): readonly Item[] {
  return useDeferredValue(items, items.length > screenful ? items.slice(0, screenful) : undefined)
}
