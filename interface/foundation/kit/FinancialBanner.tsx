/*
 * Wraps its children in the banner's `div`, with an optional test id.
 */
import type { ReactNode } from "react"

export function FinancialBanner({ children, testid }: { children: ReactNode; testid?: string }) {
  return (
    <div className="prop-banner" data-testid={testid}>
      {children}
    </div>
  )
}
