/*
 * Shows one shared tooltip for everything inside the wrapper, whose handlers receive the events
 * that bubble up from the children. Pointer or focus starts a timer, the timer measures the
 * element and stores text and position, and a portal draws the result in the body, out of reach of
 * the sider's clipping. Leaving, blurring, clicking or scrolling the wheel cancels both timer and
 * tooltip.
 */
import { useEffect, useRef, useState, type ReactNode, type SyntheticEvent } from "react"
import { createPortal } from "react-dom"
import { useLocation } from "react-router"

interface Tooltip {
  /** The visit of the page during which it was asked for. */
  visit: string
  text: string
  top: number
  left: number
}

const DELAY_MS = 250

/**
 * Names what the sider shows without words: whatever carries `data-bulle` in it, once the pointer rests there or the
 * keyboard comes to it.
 */
export function SiderTooltips({ className, children }: { className: string; children: ReactNode }) {
  const [tooltip, setTooltip] = useState<Tooltip>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // The key changes with each navigation, so a tooltip asked for on the previous page stops
  // matching and is no longer drawn, without any clean-up.
  const { key: visit } = useLocation()

  const hide = () => {
    clearTimeout(timer.current)
    setTooltip(undefined)
  }
  // `currentTarget` is read at once because React clears it after the handler, while the timer
  // needs the sider later. With a tooltip already showing, the next one comes without the 250 ms
  // wait.
  const show = ({ target, currentTarget: sider, type }: SyntheticEvent) => {
    clearTimeout(timer.current)
    const named = (target as Element).closest<HTMLElement>("[data-bulle]")
    if (!named) return setTooltip(undefined)
    // A mouse click also gives focus; only focus that the browser shows visibly, as with the
    // keyboard, brings up a tooltip.
    if (type === "focus" && !named.matches(":focus-visible")) return
    timer.current = setTimeout(
      () => {
        // The element may have left the page during the delay, and measuring it would then give
        // zeros.
        if (!named.isConnected) return
        const { top, height } = named.getBoundingClientRect()
        const { right } = sider.getBoundingClientRect()
        // Vertical middle of the element, 8 px right of the sider: top 100, height 40 and a right
        // edge at 64 give top 120, left 72.
        setTooltip({ visit, text: named.dataset.bulle!, top: top + height / 2, left: right + 8 })
      },
      tooltip ? 0 : DELAY_MS,
    )
  }
  useEffect(() => () => clearTimeout(timer.current), [])

  return (
    <div
      className={className}
      onPointerOver={(event) => event.pointerType === "mouse" && show(event)}
      onPointerLeave={hide}
      onFocus={show}
      onBlur={hide}
      onClick={hide}
      onWheel={hide}
    >
      {children}
      {tooltip?.visit === visit &&
        createPortal(
          <div role="tooltip" className="sider-tooltip" style={{ top: tooltip.top, left: tooltip.left }}>
            {tooltip.text}
          </div>,
          document.body,
        )}
    </div>
  )
}
