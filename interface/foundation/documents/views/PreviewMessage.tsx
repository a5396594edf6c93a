/*
 * Shows a short state text, announced as an alert for an error and as a status otherwise.
 */
import clsx from "clsx"
import type { ReactNode } from "react"

export function PreviewMessage({ isError = false, children }: { isError?: boolean; children: ReactNode }) {
  return (
    <div className={clsx("bfp-state", isError && "bfp-state-err")} role={isError ? "alert" : "status"}>
      {children}
    </div>
  )
}
