/*
 * Catches what its children throw while rendering and shows a notice in their place. React first
 * asks for the failed state, which replaces the children, then reports the error: missing page
 * code loads the window again, and other errors go to the console. Nothing here resets the state,
 * so recovery takes a new mount or a reload.
 */
import { Component, type ReactNode } from "react"
import { reloadByUser, reloadForMissingCode } from "./chunkReload.ts"

interface ErrorBoundaryProps {
  fallback?: ReactNode
  children: ReactNode
}

/** Keeps the failure of a page to itself: what stands around it goes on. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown) {
    // False also means that the one automatic reload was already used, so a page that stays
    // missing ends up logged.
    if (!reloadForMissingCode(error, () => window.location.reload())) console.error("[ErrorBoundary]", error)
  }

  override render() {
    if (!this.state.failed) return this.props.children
    // A `fallback` of null also gives the default notice, because of `??`.
    return this.props.fallback ?? <DisplayFailure />
  }
}

function DisplayFailure() {
  return (
    <div className="frame-notice" role="alert">
      <p>Une erreur inattendue a interrompu l’affichage. Vos données ne sont pas perdues.</p>
      <button type="button" className="frame-button" onClick={reloadByUser}>
        Recharger l’application
      </button>
    </div>
  )
}
