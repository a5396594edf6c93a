/*
 * Shows the beta label as a small badge whose native title tells what to expect of it.
 */
import clsx from "clsx"
import { BETA_LABEL } from "./siderEntries.ts"

export function BetaBadge({ className }: { className?: string }) {
  return (
    <span
      className={clsx("beta-badge", className)}
      title="Module en bêta : utilisable, son comportement peut encore évoluer."
    >
      {BETA_LABEL}
    </span>
  )
}
