import clsx from "clsx"
import { useState, type ReactNode } from "react"

export interface CollapsibleProps {
  titre: ReactNode
  resume?: ReactNode
  testid?: string
  /** Open at first; afterwards the section decides alone. */
  ouvert?: boolean
  children: ReactNode
}

/** A section whose content exists only while it is open. */
export function Collapsible({ titre, resume, testid, ouvert = false, children }: CollapsibleProps) {
  const [isOpen, setOpen] = useState(ouvert)
  return (
    <section className={clsx("repli", isOpen && "ouvert")}>
      <button
        type="button"
        className="repli-t"
        data-testid={testid}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <span className="repli-fl" aria-hidden="true">
          ▸
        </span>
        <b>{titre}</b>
        {resume && <span className="muted">{resume}</span>}
      </button>
      {isOpen && <div className="repli-c">{children}</div>}
    </section>
  )
}
