import { selectionOf } from "./selectionOf.ts"

/** Closer than this to the end, whoever scrolls down wants to follow it again. */
const END_ZONE = 40
/** Farther than this, the way back to the end is offered. */
const FAR = 100
/** How fast a glide nears its goal: two thirds of the way each time. */
const GLIDE_MS = 90

const KEYS_UP = ["ArrowUp", "PageUp", "Home"]
const KEYS_DOWN = ["ArrowDown", "PageDown", "End", " "]

export interface ReadingPlace {
  /** Goes to the end, and stays there while it moves. */
  follow(smoothly?: boolean): void
  /** Goes to a place, which may move until it is reached, and stays there. */
  goTo(top: () => number, smoothly: boolean): void
  stop(): void
}

interface GrowingColumn {
  scroller: HTMLElement
  content: HTMLElement
  /** Draws what stands where the scroller was moved. */
  redraw(): void
}

/**
 * Where the reader of a growing column is: at its end, which stays in view, or wherever he went. His gesture itself
 * counts, not the movement that comes of it: a fast answer never pulls the page out of his hands. `tellFar` hears whether
 * the end is far away.
 */
export function keepReadingPlace(
  { scroller, content, redraw }: GrowingColumn,
  tellFar: (isFar: boolean) => void,
): ReadingPlace {
  let follows = true
  /** The last gesture may be looking for the end. */
  let isLookingDown = false
  let isPressed = false
  let lastTop = 0
  let lastTouch = 0
  let glide = 0

  const endTop = () => scroller.scrollHeight - scroller.clientHeight
  const distance = () => endTop() - scroller.scrollTop

  function moveTo(top: number): void {
    scroller.scrollTop = top
    lastTop = scroller.scrollTop
  }
  function update(): void {
    if (follows && !isPressed && !glide && distance() > 0) moveTo(endTop())
    tellFar(!follows && distance() > FAR)
  }
  function hold(): void {
    stopGlide()
    follows = false
    isLookingDown = false
  }
  function stopGlide(): void {
    cancelAnimationFrame(glide)
    glide = 0
  }
  function turn(isUp: boolean): void {
    if (endTop() <= 0) return
    if (isUp) hold()
    else isLookingDown = true
  }

  /** What lies on the way is drawn only now, and may be higher or lower than it seemed. */
  function jumpTo(top: () => number): void {
    for (let tries = 0; tries < 4 && Math.abs(top() - scroller.scrollTop) > 1; tries++) {
      moveTo(top())
      redraw()
    }
  }
  function glideTo(top: () => number): void {
    const view = scroller.clientHeight
    const way = top() - scroller.scrollTop
    if (Math.abs(way) > 2 * view) jumpTo(() => top() - Math.sign(way) * view)
    let last = performance.now()
    const step = (now: number) => {
      const before = scroller.scrollTop
      const rest = top() - before
      const part = 1 - Math.exp((last - now) / GLIDE_MS)
      last = now
      moveTo(before + Math.sign(rest) * Math.min(Math.abs(rest), Math.max(1, Math.abs(rest * part))))
      glide = scroller.scrollTop === before ? 0 : requestAnimationFrame(step)
      if (!glide) update()
    }
    glide = requestAnimationFrame(step)
  }
  function goTo(top: () => number, smoothly: boolean): void {
    stopGlide()
    if (smoothly && !matchMedia("(prefers-reduced-motion: reduce)").matches) glideTo(top)
    else jumpTo(top)
    update()
  }

  const resizes = new ResizeObserver(update)
  resizes.observe(scroller)
  resizes.observe(content)

  const listening = new AbortController()
  function listen<Name extends keyof HTMLElementEventMap>(
    name: Name,
    listener: (event: HTMLElementEventMap[Name]) => void,
    target: EventTarget = scroller,
  ): void {
    const { signal } = listening
    target.addEventListener(name, listener as EventListener, { passive: true, signal })
  }

  listen("wheel", ({ deltaY, ctrlKey }) => deltaY !== 0 && !ctrlKey && turn(deltaY < 0))
  listen("touchstart", ({ touches }) => (lastTouch = touches[0]!.clientY))
  listen("touchmove", ({ touches }) => {
    const touch = touches[0]!.clientY
    if (touch !== lastTouch) turn(touch > lastTouch)
    lastTouch = touch
  })
  listen("keydown", ({ key, shiftKey }) => {
    if (KEYS_UP.includes(key) || (key === " " && shiftKey)) turn(true)
    else if (KEYS_DOWN.includes(key)) turn(false)
  })
  listen("pointerdown", (event) => {
    if (event.pointerType === "touch") return
    const isScrollBar = event.target === scroller && event.offsetX >= scroller.clientWidth
    if (isScrollBar) {
      hold()
      isLookingDown = true
    } else {
      // Nothing moves under a pointer that selects, or that opens something.
      isPressed = true
      if (opensSomething(event)) hold()
    }
  })
  listen("click", (event) => opensSomething(event) && hold())
  const release = ({ target }: PointerEvent) => {
    if (!isPressed) return
    isPressed = false
    if (target instanceof Node && selectionOf(target)) hold()
    update()
  }
  listen("pointerup", release, window)
  listen("pointercancel", release, window)
  listen("scroll", () => {
    const { scrollTop } = scroller
    // A search in the page or the focus went elsewhere; a content that shrinks stays at its end.
    if (follows && !glide && scrollTop < lastTop - 1 && distance() > FAR) hold()
    if (isLookingDown && scrollTop > lastTop && distance() <= END_ZONE) follows = true
    lastTop = scrollTop
    tellFar(!follows && distance() > FAR)
  })
  update()
  return {
    follow(smoothly = false) {
      follows = true
      goTo(endTop, smoothly)
    },
    goTo(top, smoothly) {
      hold()
      goTo(top, smoothly)
    },
    stop() {
      stopGlide()
      listening.abort()
      resizes.disconnect()
    },
  }
}

/** Copying a message changes nothing of the list; any other button may open what is read next. */
function opensSomething(event: Event): boolean {
  return event
    .composedPath()
    .some((element) => element instanceof Element && element.matches("button:not(.message-actions > *)"))
}
