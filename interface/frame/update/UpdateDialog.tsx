/*
 * Presents an UpdateView in a dialog and decides nothing about the update itself. Text, note,
 * progress and action come from the view, while the refusal and the busy flag come from the parent
 * that runs the gesture. The action button hands its gesture back through `act`.
 */
import { LoaderCircle } from "lucide-react"
import { FrameDialog } from "../dialogs/FrameDialog.tsx"
import type { UpdateGesture, UpdateView } from "./updateStateView.ts"

interface UpdateDialogProps {
  view: UpdateView
  /**
   * What the last gesture answered when it was turned down; shown as an alert beside the view's
   * own text, which it does not replace.
   */
  refusal: string | undefined
  isBusy: boolean
  act(geste: UpdateGesture): Promise<void>
  close(): void
}

export function UpdateDialog({ view, refusal, isBusy, act, close }: UpdateDialogProps) {
  // The bar shows from 0 up to 99: a view at 100, ready to install, has none, nor does a view
  // without `progression`. `isBusy` locks the action button while a gesture runs, but closing
  // stays possible.
  const { texte, note, progression, enCours, action } = view
  return (
    <FrameDialog titre="Mise à jour de Orvel" testid="maj-panneau" close={close}>
      <p data-testid="maj-texte">{texte}</p>
      {progression !== undefined && progression < 100 && (
        <progress data-testid="maj-progression" max={100} value={progression} />
      )}
      {note && (
        <p className="frame-dialog-note" data-testid="maj-note">
          {note}
        </p>
      )}
      {refusal && (
        <p className="frame-dialog-message" role="alert" data-testid="maj-refus">
          {refusal}
        </p>
      )}
      <div className="frame-dialog-actions">
        <button type="button" className="frame-button" onClick={close}>
          Fermer
        </button>
        {action && (
          <button
            type="button"
            className="frame-button frame-button-primary"
            data-testid={`maj-${action.geste}`}
            disabled={isBusy}
            onClick={() => void act(action.geste)}
          >
            {(isBusy || enCours) && <LoaderCircle aria-hidden className="frame-turning" size={16} />}
            {action.libelle}
          </button>
        )}
      </div>
    </FrameDialog>
  )
}
