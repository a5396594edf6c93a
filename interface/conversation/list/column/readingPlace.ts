import { followGestures } from "./readerGestures.ts"
import type { RowColumnHandle } from "./RowColumn.tsx"

/** Closer than this to the end, whoever scrolls down wants to follow it again. */
const END_ZONE = 40
/** Farther than this, the way back to the end is offered. */
const FAR = 100
/** A few lines more slide in; more than that is another part of the page. */
const FEW_LINES = 160

export interface ReadingPlace {
  /** Goes to the end, and stays there while it moves. */
  follow(smoothly?: boolean): void
  /** Goes to a place, which is known for sure once it is drawn, and stays there. */
  goTo(top: () => number, smoothly: boolean): void
  stop(): void
}

/**
 * Where the reader of a growing column is: at its end, which stays in view, or wherever he went. His gesture itself
 * counts, not the movement that comes of it: a fast answer never pulls the page out of his hands. `tellFar` hears whether
 * the end is far away.
 */
export function keepReadingPlace(
  { scroller, rows, redraw }: RowColumnHandle,
  tellFar: (isFar: boolean) => void,
): ReadingPlace {
  let follows = true
  /** The last gesture may be looking for the end. */
  let looksDown = false
  let isPressed = false
  let lastTop = 0
  let lastSize = ""

  const endTop = () => scroller.scrollHeight - scroller.clientHeight
  const distance = () => endTop() - scroller.scrollTop
  const size = () => `${scroller.scrollHeight} ${scroller.clientHeight}`

  function moveTo(top: number): void {
    scroller.scrollTop = top
    lastTop = scroller.scrollTop
  }
  function update(): void {
    lastSize = size()
    const more = distance()
    if (follows && !isPressed && more > 0) {
      moveTo(endTop())
      if (more < FEW_LINES) slide(rows, more)
    }
    tellFar(!follows && distance() > FAR)
  }
  function goTo(top: () => number, smoothly: boolean): void {
    const before = scroller.scrollTop
    for (let tries = 0; tries < 4 && Math.abs(top() - scroller.scrollTop) > 1; tries++) {
      moveTo(top())
      redraw()
    }
    const view = scroller.clientHeight
    if (smoothly) slide(rows, Math.max(-view, Math.min(scroller.scrollTop - before, view)))
    tellFar(!follows && distance() > FAR)
  }

  const listening = new AbortController()
  const { signal } = listening
  followGestures(
    scroller,
    {
      stay() {
        if (endTop() > 0) follows = false
        looksDown = false
        const rest = stopSliding(rows)
        if (rest !== 0) moveTo(scroller.scrollTop - rest)
      },
      lookDown: () => void (looksDown = true),
      press(pressed) {
        isPressed = pressed
        update()
      },
    },
    signal,
  )
  const onScroll = () => {
    const { scrollTop } = scroller
    // A search in the page or the focus went elsewhere. What changes its size moves by itself, and is followed.
    if (follows && scrollTop < lastTop - 1 && size() === lastSize) follows = false
    if (looksDown && scrollTop > lastTop && distance() <= END_ZONE) follows = true
    lastTop = scrollTop
    // Rows that are drawn above the end are higher or lower than they seemed.
    if (redraw() && follows && !isPressed) moveTo(endTop())
    lastSize = size()
    tellFar(!follows && distance() > FAR)
  }
  scroller.addEventListener("scroll", onScroll, { passive: true, signal })
  moveTo(endTop())

  const resizes = new ResizeObserver(update)
  resizes.observe(scroller)
  resizes.observe(rows)
  return {
    follow(smoothly = false) {
      follows = true
      goTo(endTop, smoothly)
    },
    goTo(top, smoothly) {
      follows = false
      looksDown = false
      goTo(top, smoothly)
    },
    stop() {
      listening.abort()
      resizes.disconnect()
    },
  }
}

/** Lets what was moved arrive from where it was: the browser shifts what it has drawn, without drawing it again. */
function slide(rows: HTMLElement, from: number): void {
  if (matchMedia("(prefers-reduced-motion: reduce)").matches) return
  const duration = Math.abs(from) < FEW_LINES ? 220 : 400
  rows.animate(
    { translate: [`0 ${from}px`, "0 0"] },
    { duration, easing: "cubic-bezier(0.2, 0, 0, 1)", composite: "add" },
  )
}

/** Answers how far the rows still were from their place. */
function stopSliding(rows: HTMLElement): number {
  const slides = rows.getAnimations()
  if (slides.length === 0) return 0
  const rest = parseFloat(getComputedStyle(rows).translate.split(" ")[1] ?? "0")
  for (const each of slides) each.cancel()
  return rest
}
