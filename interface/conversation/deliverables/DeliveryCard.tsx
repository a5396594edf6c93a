/*
 * Shows the state of one delivery as a card. A saved document gets its name, its folder and
 * buttons to open it or close the card; any other phase gets an icon, a status text and, where
 * needed, buttons that choose a folder or try again. The card keeps no state: the buttons start
 * the delivery functions, and the next phase comes in through the delivery it is given.
 */
import { CircleCheck, FileWarning, FolderOpen, LoaderCircle, X, type LucideIcon } from "lucide-react"
import { desktopApi } from "#interface/foundation/bridge/desktopApi.ts"
import {
  deliveryNeedsAttention,
  splitPath,
  type DeliveryPhase,
  type DeliveryState,
} from "#interface/foundation/conversations/deliveries.ts"
import { deliverToChosenFolder, retryDelivery } from "../delivery/deliverDocument.ts"
import { deliveryStatusText } from "../delivery/deliveryStatusText.ts"
import { desktopDeliver } from "../delivery/desktopDeliver.ts"

/** One produced document: where it was saved, or the one thing to do for it. */
export function DeliveryCard({ delivery, dismiss }: { delivery: DeliveryState; dismiss(): void }) {
  const { projectId, deliverableId, etat } = delivery
  // Returning here also narrows the type: below, the phase can't be "livre", which ICONS has no
  // entry for.
  if (etat.phase === "livre") return <SavedDocument projectId={projectId} etat={etat} dismiss={dismiss} />
  // May be missing, in which case the buttons still show but a click does nothing.
  const pont = desktopDeliver()
  const Icon = ICONS[etat.phase]
  return (
    <div className={`delivery ${etat.phase}`} role="status">
      <Icon size={18} aria-hidden />
      <span className="delivery-text">{deliveryStatusText(etat)}</span>
      {etat.phase === "choix-requis" &&
        etat.racines.map(({ jeton, libelle }) => (
          <button
            key={jeton}
            type="button"
            onClick={() => pont && void deliverToChosenFolder({ pont, projectId, deliverableId, jeton })}
          >
            {libelle}
          </button>
        ))}
      {deliveryNeedsAttention(delivery) && (
        <button type="button" onClick={() => pont && void retryDelivery({ pont, projectId, deliverableId })}>
          Réessayer l’enregistrement
        </button>
      )}
    </div>
  )
}

/**
 * The Record type requires an icon for each phase but "livre", so a phase added to DeliveryPhase
 * fails to compile until it gets one here.
 */
const ICONS: Record<Exclude<DeliveryPhase["phase"], "livre">, LucideIcon> = {
  inactive: LoaderCircle,
  "en-cours": LoaderCircle,
  "choix-requis": FolderOpen,
  "ecrit-non-annonce": FileWarning,
  echec: FileWarning,
}

function SavedDocument({
  projectId,
  etat,
  dismiss,
}: {
  projectId: string
  /**
   * Only this phase is accepted, which is what makes etat.chemin available.
   */
  etat: Extract<DeliveryPhase, { phase: "livre" }>
  dismiss(): void
}) {
  const { nom, dossier } = splitPath(etat.chemin)
  // Without the desktop the optional chain stops before the catch as well, so nothing is called.
  const open = () => {
    // A file that was moved since has no application to open in.
    desktopApi()
      ?.apercu.ouvrirDansApplication({ projectId, filePath: etat.chemin })
      .catch(() => undefined)
  }
  return (
    <div className="delivery livre" title={deliveryStatusText(etat)}>
      <CircleCheck size={18} aria-hidden />
      <span className="delivery-text">
        Enregistré : <b>{nom}</b>
        <small>
          <bdi>{dossier}</bdi>
        </small>
      </span>
      <button type="button" onClick={open}>
        Ouvrir
      </button>
      <button type="button" className="delivery-close" aria-label="Fermer" onClick={dismiss}>
        <X size={16} aria-hidden />
      </button>
    </div>
  )
}
