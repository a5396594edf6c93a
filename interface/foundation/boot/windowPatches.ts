/**
 * The web view reports as errors that a resize was told a frame late. Nothing is wrong: the page, its observation and the
 * console must not hear of it.
 */
export function isBenignError(text: string | undefined): boolean {
  // The pattern may match anywhere in the text, so a prefix such as "Uncaught" does not hide the
  // notice.
  return text !== undefined && /ResizeObserver loop (limit exceeded|completed with undelivered)/i.test(text)
}

/**
 * Values other than an Error or a string give undefined, which `isBenignError` counts as not
 * benign.
 */
export function errorMessageOf(value: unknown): string | undefined {
  if (value instanceof Error) return value.message
  return typeof value === "string" ? value : undefined
}

declare global {
  interface Window {
    __OrvelSafeResizeObserver__?: boolean
    __OrvelResizeObserverPatched__?: boolean
    ResizeObserver?: typeof ResizeObserver
  }
  interface Console {
    __OrvelResizeObserverPatched__?: boolean
  }
}

const FILTERED_EVENTS = new Set(["error", "unhandledrejection"])

function textOfFailure(event: Event): string | undefined {
  if (event.type === "unhandledrejection") return errorMessageOf((event as PromiseRejectionEvent).reason)
  const { error, message } = event as ErrorEvent
  // The thrown value's own text comes first; `message` serves when `error` is missing or carries
  // no text. A resource that fails to load fires a plain event with neither, and so is let
  // through.
  return errorMessageOf(error) ?? message
}

/** Answers whether the event was one to silence. */
function silenceBenign(event: Event): boolean {
  if (!isBenignError(textOfFailure(event))) return false
  // Preventing the default keeps the browser from reporting the error itself; stopping propagation
  // at once keeps the remaining listeners from hearing it.
  event.preventDefault()
  event.stopImmediatePropagation()
  return true
}

export function installErrorListenerFilter(): void {
  // One wrapper per listener: removal must pass the very function that was added, and adding a
  // listener twice must still register it once. Weak keys let dropped listeners be collected.
  const wrappers = new WeakMap<EventListenerOrEventListenerObject, EventListener>()
  // Bound before the window's methods are replaced below; looked up later, they would be the
  // filtered versions and call themselves.
  const add = window.addEventListener.bind(window)
  const remove = window.removeEventListener.bind(window)

  function wrapperOf(listener: EventListenerOrEventListenerObject): EventListener {
    const known = wrappers.get(listener)
    if (known) return known
    const wrapper = (event: Event) => {
      if (silenceBenign(event)) return
      if (typeof listener === "function") listener.call(window, event)
      else listener.handleEvent(event)
    }
    wrappers.set(listener, wrapper)
    return wrapper
  }

  // Null listeners and other event types pass through unwrapped.
  const filtered =
    (register: typeof add) =>
    (type: string, listener: EventListenerOrEventListenerObject | null, options?: unknown) =>
      register(
        type,
        listener && FILTERED_EVENTS.has(type) ? wrapperOf(listener) : (listener as EventListener),
        options as AddEventListenerOptions,
      )

  window.addEventListener = filtered(add)
  window.removeEventListener = filtered(remove as typeof add)
}

/** Tells observers of sizes once a frame: each element's latest size, however many times it changed. */
export function installSafeResizeObserver(): void {
  const Original = window.ResizeObserver
  // The flag keeps a second call from extending the patched class, which would delay sizes by one
  // more frame.
  if (!Original || window.__OrvelSafeResizeObserver__) return
  window.__OrvelSafeResizeObserver__ = true
  window.ResizeObserver = class extends Original {
    readonly #latest: Map<Element, ResizeObserverEntry>

    constructor(callback: ResizeObserverCallback) {
      // A local variable, since the callback given to `super` is built before `this` exists; the
      // private field then shares the same map with `unobserve` and `disconnect`.
      const latest = new Map<Element, ResizeObserverEntry>()
      let frame = 0
      super((entries, observer) => {
        for (const entry of entries) latest.set(entry.target, entry)
        // At most one frame is pending per observer. Widths a=1, b=2 followed by b=3 before the
        // frame give one call with 1 and 3.
        cancelAnimationFrame(frame)
        frame = requestAnimationFrame(() => {
          const sizes = [...latest.values()]
          // Cleared after the copy and before the callback, so a callback that throws does not get
          // the same sizes again.
          latest.clear()
          if (sizes.length > 0) callUnlessBenign(() => callback(sizes, observer))
        })
      })
      this.#latest = latest
    }

    override unobserve(target: Element): void {
      // A size still waiting for its frame must not be told for an element no longer observed.
      this.#latest.delete(target)
      super.unobserve(target)
    }

    override disconnect(): void {
      this.#latest.clear()
      super.disconnect()
    }
  }
}

function callUnlessBenign(call: () => void): void {
  try {
    call()
  } catch (error) {
    if (!isBenignError(errorMessageOf(error))) throw error
  }
}

export function installBenignErrorSuppressors(): void {
  if (window.__OrvelResizeObserverPatched__) return
  window.__OrvelResizeObserverPatched__ = true
  // Registered for the capture phase, so as to run ahead of ordinary listeners.
  for (const type of FILTERED_EVENTS) window.addEventListener(type, silenceBenign, true)
}

export function installConsoleErrorFilter(): void {
  if (console.__OrvelResizeObserverPatched__) return
  console.__OrvelResizeObserverPatched__ = true
  const report = console.error.bind(console)
  console.error = (...values: unknown[]) => {
    // One benign value drops the whole line, whatever else it holds.
    if (!values.some((value) => isBenignError(errorMessageOf(value)))) report(...values)
  }
}
