/*
 * Offers the booking page of one placement, in one of two shapes chosen by that placement's texts:
 * a bare icon button when there is no lead-in phrase, else a sentence that ends in a text button.
 * Both shapes share the address, the data attributes and the click handler. Without an address
 * nothing is rendered.
 */
import { CalendarCheck } from "lucide-react"
import clsx from "clsx"
import { deploymentSettings } from "#interface/foundation/access/deploymentSettings.ts"
import { openExternal } from "#interface/foundation/links/openExternal.ts"
import { showError } from "#interface/foundation/links/showError.ts"
import {
  APPOINTMENT_TEXTS,
  appointmentUrl,
  type AppointmentPlacement,
} from "#interface/foundation/links/support.ts"

interface AppointmentLinkProps {
  emplacement: AppointmentPlacement
  centre?: boolean
}

/** Leads to the booking page of the support team; absent when the deployment has none. */
export function AppointmentLink({ emplacement, centre = false }: AppointmentLinkProps) {
  const address = appointmentUrl(emplacement)
  if (!address) return null
  const { accroche, action } = APPOINTMENT_TEXTS[emplacement]
  const marks = { "data-testid": "lien-rendez-vous", "data-emplacement": emplacement }

  // A rejected opening becomes a message that gives the contact address, so the user still has a
  // way to reach the team.
  const open = () =>
    openExternal(address).catch(() =>
      showError(
        `Impossible d’ouvrir la page de rendez-vous. Écrivez-nous à ${deploymentSettings.contactAddress}.`,
      ),
    )

  // An icon says nothing by itself, so the action becomes both the accessible name and the
  // `data-bulle` text that SiderTooltips shows.
  if (!accroche)
    return (
      <button
        type="button"
        className="nav-entry"
        {...marks}
        aria-label={action}
        data-bulle={action}
        onClick={() => void open()}
      >
        <CalendarCheck aria-hidden size={18} strokeWidth={1.75} />
      </button>
    )
  return (
    <p className={clsx("sider-appointment", centre && "sider-appointment-centred")} {...marks}>
      {accroche}{" "}
      <button type="button" onClick={() => void open()}>
        {action}
      </button>
    </p>
  )
}
