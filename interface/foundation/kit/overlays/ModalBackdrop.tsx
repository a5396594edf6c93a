import { useLockFocus } from "@rc-component/util"
import clsx from "clsx"
import { useLayoutEffect, useRef, type ReactNode } from "react"
import { EscapeLayer } from "./EscapeLayer.tsx"
import { overlayMark, useFocusReturn } from "./useFocusReturn.ts"

interface ModalBackdropProps {
  /** Escape, or a click beside the window. */
  onCloseRequest: () => void
  className?: string
  /** The window: an element of role dialog with `aria-modal`, and with `tabIndex` -1 to take the focus itself. */
  children: ReactNode
}

/**
 * The dimmed ground under a modal window. It covers the page, keeps the focus inside and gives it back at the end; what
 * the window opens in its turn, lists and calendars included, may take the focus.
 */
export function ModalBackdrop({ onCloseRequest, className, children }: ModalBackdropProps) {
  const backdrop = useRef<HTMLDivElement>(null)
  const pressedInside = useRef(false)
  // In this order: the focus can only go back once it is no longer held.
  const [letFocusOut] = useLockFocus(true, () => backdrop.current)
  useFocusReturn(backdrop)
  useLayoutEffect(() => enter(backdrop.current!), [])
  return (
    <EscapeLayer onEscape={onCloseRequest}>
      <div
        ref={backdrop}
        {...overlayMark}
        className={clsx("ffin-overlay", className)}
        onFocus={({ target }) => letFocusOut(target as HTMLElement)}
        // A text selected up to the backdrop is no click beside the window.
        onMouseDown={({ target, currentTarget }) => (pressedInside.current = target !== currentTarget)}
        onClick={(event) => {
          event.stopPropagation()
          if (event.target === event.currentTarget && !pressedInside.current) onCloseRequest()
        }}
      >
        {children}
      </div>
    </EscapeLayer>
  )
}

/** The first field is ready to be typed in; without one, no button is a key away from being pressed by mistake. */
function enter(backdrop: HTMLElement): void {
  if (backdrop.contains(document.activeElement)) return
  const field = backdrop.querySelector<HTMLElement>(":is(input, select, textarea):enabled")
  const window = backdrop.querySelector<HTMLElement>("[role='dialog']")
  ;(field ?? window)?.focus()
}
