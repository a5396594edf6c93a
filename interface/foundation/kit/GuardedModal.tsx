import { useRef, useState, type ReactNode } from "react"
import { ModalBackdrop } from "./overlays/ModalBackdrop.tsx"
import { useTypedText } from "./useTypedText.ts"

export interface GuardedModalProps {
  titre: string
  sous?: ReactNode
  testid?: string
  /** The window only reads: it stays usable where the module is read-only. */
  consultation?: boolean
  /** While true, nobody can close the window. */
  occupee?: boolean
  onFermer: () => void
  /** Its buttons; they close the window without asking. */
  actions?: ReactNode
  children?: ReactNode
}

/**
 * A modal window that asks before it discards typed text. It is drawn where it is placed, so that the module's rights
 * reach its controls; from inside a table or a clipped area, wrap it in `FinancialLayer`.
 */
export function GuardedModal(props: GuardedModalProps) {
  const { titre, sous, testid, consultation, occupee = false, onFermer, actions, children } = props
  const { noteFocus, noteInput, hasTypedText } = useTypedText()
  const [asks, setAsks] = useState(false)
  const leftField = useRef<Element | null>(null)

  const requestClose = () => {
    if (occupee) return
    if (asks || !hasTypedText()) return onFermer()
    leftField.current = document.activeElement
    setAsks(true)
  }
  const goOn = () => {
    setAsks(false)
    if (leftField.current instanceof HTMLElement) leftField.current.focus()
  }

  return (
    <ModalBackdrop onCloseRequest={requestClose}>
      <div
        role="dialog"
        aria-modal="true"
        aria-label={titre}
        tabIndex={-1}
        className="ffin-modal"
        data-testid={testid}
        data-lecture-ok={consultation ? "consultation" : undefined}
        onFocus={({ target }) => noteFocus(target)}
        onInput={({ target }) => {
          if (noteInput(target)) setAsks(false)
        }}
      >
        <h2 className="ffin-modal-title">{titre}</h2>
        {sous && <p className="ffin-modal-sub">{sous}</p>}
        {children}
        {asks && !occupee && (
          <div
            role="alert"
            className="ffin-confirmer"
            data-testid="fenetre-confirmer-fermeture"
            data-lecture-ok=""
          >
            <span>Ce que vous avez tapé sera perdu.</span>
            <button
              type="button"
              className="mbtn"
              data-testid="fenetre-continuer"
              // The question must not be answered by the key that was meant for the text.
              autoFocus
              onClick={goOn}
            >
              Continuer la saisie
            </button>
            <button
              type="button"
              className="mbtn primary"
              data-testid="fenetre-fermer-sans-garder"
              onClick={onFermer}
            >
              Fermer sans garder
            </button>
          </div>
        )}
        {actions && <div className="ffin-modal-actions">{actions}</div>}
      </div>
    </ModalBackdrop>
  )
}
