/*
 * Holds the three notices that the tabs share: a wait announced as a `status`, an error announced
 * as an `alert` with a button that runs the caller's `retry`, and an empty notice worded by the
 * caller.
 */
import type { ReactNode } from "react"

/** What a tab shows while it has nothing to list. */
export function HubLoading() {
  return (
    <p className="frame-wait" role="status">
      Chargement…
    </p>
  )
}

export function HubError({ texte, retry }: { texte: string; retry(): void }) {
  return (
    <div className="frame-error" role="alert">
      <p>{texte}</p>
      <button type="button" className="frame-button" onClick={retry}>
        Réessayer
      </button>
    </div>
  )
}

export function HubEmpty({ titre, children }: { titre: string; children: ReactNode }) {
  return (
    <div className="hub-empty">
      <h2>{titre}</h2>
      <p>{children}</p>
    </div>
  )
}
