import { useImperativeHandle, useLayoutEffect, useRef, useState, type ReactNode, type Ref } from "react"
import { flushSync } from "react-dom"
import { lastRows, nextRange, rowsBetween, totalHeight, type RowRange } from "./rowRange.ts"
import { useRowHeights } from "./useRowHeights.ts"

/** Pixels drawn beyond the view on each side, and those that stay drawn. */
const NEAR = 1200
const NOT_FAR = 2400

interface RowColumnProps<Item> {
  items: readonly Item[]
  keyOf(item: Item): string
  /** Pixels, until the row has been drawn once. */
  likelyHeight(item: Item): number
  draw(item: Item): ReactNode
  label: string
  ref: Ref<RowColumnHandle>
}

export interface RowColumnHandle {
  scroller: HTMLElement
  /** The rows, which may slide within their column. */
  rows: HTMLElement
  /** Draws the rows near the view; to be called whenever the scroller moved. Answers whether there were others. */
  redraw(): boolean
  /** Where a row is, which is known for sure once it is drawn. */
  placeOf(key: string): { top: number; height: number } | undefined
}

/**
 * A scrolling column of rows of any height, of which only those near the view are drawn, at first the last ones. The
 * browser itself keeps what is read in its place when rows above turn out higher than they seemed.
 */
export function RowColumn<Item>({ items, keyOf, likelyHeight, draw, label, ref }: RowColumnProps<Item>) {
  const scroller = useRef<HTMLDivElement>(null)
  const rows = useRef<HTMLDivElement>(null)
  const { measured, measure } = useRowHeights()
  const heights = () => items.map((item) => measured.get(keyOf(item)) ?? likelyHeight(item))
  const likely = heights()
  const [range, setRange] = useState<RowRange>(() => lastRows(likely, window.innerHeight))

  const redraw = () => {
    const { scrollTop, clientHeight } = scroller.current!
    const known = heights()
    const around = (margin: number) =>
      rowsBetween(known, scrollTop - margin, scrollTop + clientHeight + margin)
    const next = nextRange(range, around(NEAR), around(NOT_FAR))
    const isOther = next.from !== range.from || next.to !== range.to
    if (isOther) flushSync(() => setRange(next))
    return isOther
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

  return (
    <div
      ref={scroller}
      className="row-column"
      role="region"
      aria-label={label}
      // The keys scroll it.
      tabIndex={0}
    >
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
