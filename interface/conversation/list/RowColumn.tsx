import { useCallback, useImperativeHandle, useLayoutEffect, useRef, useState, type ReactNode, type Ref } from "react"
import { flushSync } from "react-dom"
import { lastRows, nextRange, rowsBetween, totalHeight, type RowRange } from "./rowRange.ts"

/** Pixels drawn beyond the view on each side, and those that stay drawn. */
const NEAR = 1200
const NOT_FAR = 2400

interface RowColumnProps<Item> {
  items: readonly Item[]
  keyOf(item: Item): string
  /** Pixels, until the row has been drawn once. */
  likelyHeight(item: Item): number
  draw(item: Item): ReactNode
  ref: Ref<RowColumnHandle>
}

export interface RowColumnHandle {
  scroller: HTMLElement
  /** The rows, which may slide within their column. */
  rows: HTMLElement
  /** Draws the rows that the scroller was moved to. */
  redraw(): void
  /** Where a row is, which is known for sure once it is drawn. */
  placeOf(key: string): { top: number; height: number } | undefined
}

/**
 * A scrolling column of rows of any height, of which only those near the view are drawn. It opens on its end. The browser
 * itself keeps what is read in its place when rows above turn out higher than they seemed.
 */
export function RowColumn<Item>({ items, keyOf, likelyHeight, draw, ref }: RowColumnProps<Item>) {
  const scroller = useRef<HTMLDivElement>(null)
  const rows = useRef<HTMLDivElement>(null)
  const { measured, measure } = useRowHeights()
  const heights = () => items.map((item) => measured.get(keyOf(item)) ?? likelyHeight(item))
  const likely = heights()
  const [range, setRange] = useState<RowRange>(() => lastRows(likely, window.innerHeight))

  const redraw = () => {
    const { scrollTop, clientHeight } = scroller.current!
    const known = heights()
    const around = (margin: number) => rowsBetween(known, scrollTop - margin, scrollTop + clientHeight + margin)
    const next = nextRange(range, around(NEAR), around(NOT_FAR))
    if (next.from !== range.from || next.to !== range.to) flushSync(() => setRange(next))
  }
  const placeOf = (key: string) => {
    const row = items.findIndex((item) => keyOf(item) === key)
    if (row < 0) return undefined
    const { children } = rows.current!
    const drawn = row >= range.from && row < range.to ? children[row - range.from + 1] : undefined
    if (!drawn) return { top: totalHeight(heights(), 0, row), height: heights()[row]! }
    const { top, height } = drawn.getBoundingClientRect()
    return { top: top - rows.current!.getBoundingClientRect().top, height }
  }
  const latest = useRef({ redraw, placeOf })
  useLayoutEffect(() => void (latest.current = { redraw, placeOf }))
  useImperativeHandle(
    ref,
    () => ({
      scroller: scroller.current!,
      rows: rows.current!,
      redraw: () => latest.current.redraw(),
      placeOf: (key) => latest.current.placeOf(key),
    }),
    [],
  )
  useLayoutEffect(() => void scroller.current!.scrollTo({ top: scroller.current!.scrollHeight }), [])

  return (
    <div ref={scroller} className="row-column" tabIndex={0} onScroll={redraw}>
      <div>
        <div ref={rows} className="rows">
          <div style={{ height: totalHeight(likely, 0, range.from) }} />
          {items.slice(range.from, range.to).map((item) => (
            <div key={keyOf(item)} ref={measure} data-key={keyOf(item)}>
              {draw(item)}
            </div>
          ))}
          <div style={{ height: totalHeight(likely, range.to) }} />
        </div>
      </div>
    </div>
  )
}

/** The heights of the rows drawn so far. */
function useRowHeights() {
  const [measured] = useState(() => new Map<string, number>())
  const [sizes] = useState(
    () =>
      new ResizeObserver((entries) => {
        for (const { target, borderBoxSize } of entries)
          if (target.isConnected) measured.set((target as HTMLElement).dataset.key!, borderBoxSize[0]!.blockSize)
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
