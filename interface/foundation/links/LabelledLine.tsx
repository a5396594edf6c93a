import type { ReactNode } from "react"

/** A dense line « label : content » of the legal texts. */
export function LabelledLine({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div>
      <strong>{label}</strong> : {children}
    </div>
  )
}
