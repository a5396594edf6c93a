import { useCallback, useState } from "react"

/** The heights of the rows drawn so far, by their `data-key`; `measure` is their `ref`. */
export function useRowHeights() {
  const [measured] = useState(() => new Map<string, number>())
  const [sizes] = useState(
    () =>
      new ResizeObserver((entries) => {
        for (const { target, borderBoxSize } of entries)
          if (target.isConnected)
            measured.set((target as HTMLElement).dataset.key!, borderBoxSize[0]!.blockSize)
      }),
  )
  const measure = useCallback(
    (row: HTMLElement | null) => {
      if (!row) return undefined
      sizes.observe(row)
      return () => sizes.unobserve(row)
    },
    [sizes],
  )
  return { measured, measure }
}
