/*
 * Shows its children in muted style, or `MISSING` when there are none.
 */
import type { ReactNode } from "react"
import { MISSING } from "#common/texts/missing.ts"

export function MutedText({ children }: { children?: ReactNode }) {
  // The number 0 passes as given and is shown.
  const isGiven = children != null && children !== "" && typeof children !== "boolean"
  return <span className="muted">{isGiven ? children : MISSING}</span>
}
