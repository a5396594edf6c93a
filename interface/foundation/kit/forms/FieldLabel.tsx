import clsx from "clsx"
import type { ReactNode } from "react"

export interface FieldLabelProps {
  label: ReactNode
  /** The field takes the whole row of the form. */
  large?: boolean
  children: ReactNode
}

export function FieldLabel({ label, large = false, children }: FieldLabelProps) {
  return (
    <label className={clsx("ffin-champ", large && "large")}>
      <span>{label}</span>
      {children}
    </label>
  )
}
