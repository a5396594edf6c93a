import type { ReactNode } from "react"

/** A short text in the middle of the content, in the place of a page. */
export function Notice({ alert = false, children }: { alert?: boolean; children: ReactNode }) {
  return (
    <div className="frame-notice" role={alert ? "alert" : "status"}>
      {children}
    </div>
  )
}
