import { useState, type ReactNode } from "react"
import "./fold.css"

/** Opens and closes smoothly; what it holds exists only while some of it is seen. */
export function Fold({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const [isThere, setThere] = useState(isOpen)
  if (isOpen && !isThere) setThere(true)
  if (!isThere) return null
  return (
    <div
      className="fold"
      data-open={isOpen}
      inert={!isOpen}
      onTransitionEnd={({ target, currentTarget }) => target === currentTarget && !isOpen && setThere(false)}
    >
      <div>{children}</div>
    </div>
  )
}
