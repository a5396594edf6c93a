/*
 * Frames the fields it is given with cancel, save and optional delete buttons, in a window or in
 * place. Saving and deleting both go through `run`, which locks the buttons, awaits the write and
 * closes the panel if it returned true. The values stay with the caller, so a failed write leaves
 * them untouched.
 */
import clsx from "clsx"
import { useState, type ReactNode } from "react"
import { errorText } from "../../access/httpErrors.ts"
import { GuardedModal } from "../GuardedModal.tsx"

/** A write of the screen: true when done; false when not, the screen having told the user why. */
export type Write = () => Promise<boolean>

export interface EditPanelProps {
  titre: string
  sous?: ReactNode
  testid?: string
  /** Drawn in place instead of in a window. */
  integree?: boolean
  valide: boolean
  envoyer: Write
  /**
   * Left out, no deletion is offered.
   */
  retirer?: Write
  /** Text of the save button. */
  libelle?: string
  fermer: () => void
  children: ReactNode
}

/** The one form of the module screens: its fields, « Annuler », « Enregistrer », and a deletion in two steps. */
export function EditPanel(props: EditPanelProps) {
  const { titre, sous, testid, integree = false, valide, envoyer, retirer, fermer, children } = props
  const { libelle = "Enregistrer" } = props
  // Shared by both writes: while one runs, the other and « Annuler » are disabled too.
  const [isBusy, setBusy] = useState(false)
  const [failure, setFailure] = useState<string | null>(null)
  const button = integree ? "btn" : "mbtn"

  const run = async (write: Write) => {
    setBusy(true)
    setFailure(null)
    // Stays false when the write throws, so the panel remains open with the error.
    let done = false
    try {
      done = await write()
    } catch (error) {
      // Thrown errors are shown here; a plain false shows nothing.
      setFailure(errorText(error, "garder ces changements"))
    }
    // Reached after success, refusal and error alike; otherwise a failed write would leave the
    // form locked.
    setBusy(false)
    if (done) fermer()
  }

  const deletion = retirer && <Deletion button={button} isBusy={isBusy} remove={() => void run(retirer)} />
  // In place, the deletion is folded under « Retrait »; in the window it stands directly among the
  // buttons.
  const actions = (
    <>
      {integree && deletion ? (
        <details className="pen-retrait">
          <summary>Retrait</summary>
          {deletion}
        </details>
      ) : (
        deletion
      )}
      <span className="ffin-ecart" />
      <button type="button" className={button} disabled={isBusy} onClick={fermer}>
        Annuler
      </button>
      <button
        type="button"
        className={clsx(button, "primary")}
        data-testid="financier-enregistrer"
        disabled={!valide || isBusy}
        onClick={() => void run(envoyer)}
      >
        {isBusy ? "Enregistrement…" : libelle}
      </button>
    </>
  )
  const fields = (
    <>
      {children}
      {failure && (
        <p role="alert" className="ffin-err">
          {failure}
        </p>
      )}
    </>
  )

  if (!integree)
    return (
      <GuardedModal
        titre={titre}
        sous={sous}
        testid={testid}
        occupee={isBusy}
        onFermer={fermer}
        actions={actions}
      >
        {fields}
      </GuardedModal>
    )
  return (
    <section className="pen-edition" data-testid={testid} aria-label={titre}>
      <h3>{titre}</h3>
      {sous && <p className="foot-note">{sous}</p>}
      {fields}
      <div className="pen-actions">{actions}</div>
    </section>
  )
}

/** Asked twice, since nothing brings the record back. */
function Deletion({ button, isBusy, remove }: { button: string; isBusy: boolean; remove: () => void }) {
  // A failed deletion does not reset this, so the confirmation stays on screen and can be pressed
  // again.
  const [isAsked, setAsked] = useState(false)
  const danger = clsx(button, "danger")
  if (!isAsked)
    return (
      <button type="button" className={danger} disabled={isBusy} onClick={() => setAsked(true)}>
        Supprimer
      </button>
    )
  // Focus goes to « Garder », so pressing Enter right after the first click cancels.
  return (
    <>
      <button type="button" className={button} autoFocus disabled={isBusy} onClick={() => setAsked(false)}>
        Garder
      </button>
      <button type="button" className={danger} disabled={isBusy} onClick={remove}>
        Confirmer la suppression
      </button>
    </>
  )
}
