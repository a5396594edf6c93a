import { selectionOf } from "../selectionOf.ts"

const KEYS_UP = ["ArrowUp", "PageUp", "Home"]
const KEYS_DOWN = ["ArrowDown", "PageDown", "End", " "]

interface ReaderGestures {
  /** He goes back up, or is busy with what is in view. */
  stay(): void
  lookDown(): void
  /** While he presses, nothing may move under his pointer. */
  press(isPressed: boolean): void
}

/** What the reader of a scrolling column means by his wheel, his fingers, his keys and his pointer. */
export function followGestures(scroller: HTMLElement, reader: ReaderGestures, signal: AbortSignal): void {
  function on<Name extends keyof HTMLElementEventMap>(
    name: Name,
    listener: (event: HTMLElementEventMap[Name]) => void,
    target: EventTarget = scroller,
  ): void {
    target.addEventListener(name, listener as EventListener, { passive: true, signal })
  }
  const turn = (isUp: boolean) => (isUp ? reader.stay() : reader.lookDown())

  on("wheel", ({ deltaY, ctrlKey }) => deltaY !== 0 && !ctrlKey && turn(deltaY < 0))

  let lastTouch = 0
  on("touchstart", ({ touches }) => (lastTouch = touches[0]!.clientY))
  on("touchmove", ({ touches }) => {
    const touch = touches[0]!.clientY
    if (touch !== lastTouch) turn(touch > lastTouch)
    lastTouch = touch
  })

  on("keydown", ({ key, shiftKey }) => {
    if (KEYS_UP.includes(key) || (key === " " && shiftKey)) reader.stay()
    else if (KEYS_DOWN.includes(key)) reader.lookDown()
  })

  let isPressed = false
  on("pointerdown", (event) => {
    // The browser's own menu keeps the release of the other buttons to itself.
    if (event.pointerType === "touch" || event.button !== 0) return
    const isScrollBar = event.target === scroller && event.offsetX >= scroller.clientWidth
    if (isScrollBar || opensSomething(event)) reader.stay()
    if (isScrollBar) return reader.lookDown()
    isPressed = true
    reader.press(true)
  })
  on("click", (event) => opensSomething(event) && reader.stay())
  const release = ({ target }: PointerEvent) => {
    if (!isPressed) return
    isPressed = false
    if (target instanceof Node && selectionOf(target)) reader.stay()
    reader.press(false)
  }
  on("pointerup", release, window)
  on("pointercancel", release, window)
}

/** Copying a message changes nothing of the list; any other button may open what is read next. */
function opensSomething(event: Event): boolean {
  return event
    .composedPath()
    .some((element) => element instanceof Element && element.matches("button:not(.message-actions > *)"))
}
