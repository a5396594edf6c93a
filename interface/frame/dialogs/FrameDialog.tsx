import clsx from "clsx"
import { useId, useLayoutEffect, useRef, type MouseEvent, type ReactNode } from "react"
import { createPortal } from "react-dom"

interface FrameDialogProps {
  titre: string
  className?: string
  testid?: string
  /** A press beside the window closes it too: nothing is lost with it. */
  closesBeside?: boolean
  /** Escape or the cross; a window that cannot be left now does nothing with it. */
  close(): void
  children: ReactNode
}

/** A small modal window of the frame: the browser keeps the keyboard in it and the rest of the page out of reach. */
export function FrameDialog({ titre, className, testid, closesBeside, close, children }: FrameDialogProps) {
  const dialog = useRef<HTMLDialogElement>(null)
  const titleId = useId()
  useLayoutEffect(() => {
    const element = dialog.current!
    element.showModal()
    // Closing gives the focus back to where it was; merely disappearing would not.
    return () => element.close()
  }, [])
  // At the end of the document: the styles of the place that opens it are not for it.
  return createPortal(
    <dialog
      ref={dialog}
      className={clsx("frame-dialog", className)}
      aria-labelledby={titleId}
      data-testid={testid}
      onCancel={(event) => {
        event.preventDefault()
        close()
      }}
      onMouseDown={(event) => {
        if (!closesBeside || !isBeside(event)) return
        // The press would take the focus that closing gives back.
        event.preventDefault()
        close()
      }}
    >
      <h2 id={titleId}>{titre}</h2>
      {children}
    </dialog>,
    document.body,
  )
}

function isBeside({ target, currentTarget, clientX, clientY }: MouseEvent): boolean {
  const { left, right, top, bottom } = currentTarget.getBoundingClientRect()
  return target === currentTarget && (clientX < left || clientX > right || clientY < top || clientY > bottom)
}
