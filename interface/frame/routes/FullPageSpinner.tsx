/** Shown only when the wait lasts: a page that comes at once does not blink. */
export function FullPageSpinner() {
  return (
    <div className="frame-spinner" role="status" aria-label="Chargement">
      <span />
    </div>
  )
}
