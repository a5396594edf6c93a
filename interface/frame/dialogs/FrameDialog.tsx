import { useId, useLayoutEffect, useRef, type ReactNode } from "react"

interface FrameDialogProps {
  titre: string
  testid?: string
  /** Escape or the cross; a window that cannot be left now does nothing with it. */
  close(): void
  children: ReactNode
}

/** A small modal window of the frame: the browser keeps the keyboard in it and the rest of the page out of reach. */
export function FrameDialog({ titre, testid, close, children }: FrameDialogProps) {
  const dialog = useRef<HTMLDialogElement>(null)
  const titleId = useId()
  useLayoutEffect(() => {
    const element = dialog.current!
    element.showModal()
    // Closing gives the focus back to where it was; merely disappearing would not.
    return () => element.close()
  }, [])
  return (
    <dialog
      ref={dialog}
      className="frame-dialog"
      aria-labelledby={titleId}
      data-testid={testid}
      onCancel={(event) => {
        event.preventDefault()
        close()
      }}
    >
      <h2 id={titleId}>{titre}</h2>
      {children}
    </dialog>
  )
}
