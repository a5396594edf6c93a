/*
 * Lays children on one scrollable line and shows an arrow on each side where something is hidden.
 * Measuring the line sets the hidden state, which draws the arrows; it happens after each render,
 * on scroll and on resize.
 */
import clsx from "clsx"
import { ChevronLeft, ChevronRight } from "lucide-react"
import { useEffect, useRef, useState, type ReactNode } from "react"
import "./horizontalScroller.css"

const STEP = 200

/** One line of things, with arrows when it is longer than its place. */
export function HorizontalScroller({ children }: { children: ReactNode }) {
  const line = useRef<HTMLDivElement>(null)
  const [hidden, setHidden] = useState({ before: false, after: false })
  const measure = () => {
    const { scrollLeft, clientWidth, scrollWidth } = line.current!
    // One pixel of slack absorbs fractional positions: 300 px shown of 301 counts as fully
    // visible.
    const before = scrollLeft > 1
    const after = scrollLeft + clientWidth < scrollWidth - 1
    // Measuring follows each render, so setting a new object without this check would render
    // forever.
    if (before !== hidden.before || after !== hidden.after) setHidden({ before, after })
  }
  // The observer is created once; through this ref it calls the newest measure, which compares
  // with the current state.
  const latest = useRef(measure)
  useEffect(() => {
    latest.current = measure
    measure()
  })
  useEffect(() => {
    const observer = new ResizeObserver(() => latest.current())
    observer.observe(line.current!)
    return () => observer.disconnect()
  }, [])

  const scroll = (left: number) => line.current!.scrollBy({ left, behavior: "smooth" })
  return (
    <div
      className={clsx("horizontal-scroller", hidden.before && "more-before", hidden.after && "more-after")}
    >
      <div ref={line} onScroll={measure}>
        {children}
      </div>
      {hidden.before && (
        <button type="button" aria-label="Voir ce qui précède" onClick={() => scroll(-STEP)}>
          <ChevronLeft size={16} aria-hidden />
        </button>
      )}
      {hidden.after && (
        <button type="button" className="after" aria-label="Voir la suite" onClick={() => scroll(STEP)}>
          <ChevronRight size={16} aria-hidden />
        </button>
      )}
    </div>
  )
}
