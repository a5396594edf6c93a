/*
 * Shows the actions assigned to the user, read from `/api/board/my-charge`: four figures, then a
 * line for each action, linked to its report when possible. The figures come from the answer and
 * are not counted from the list, so they also stand above an empty one.
 */
import { Link } from "react-router"
import type { ChargeAction, MyChargeSummary } from "#common/projects/board.ts"
import { errorText } from "#interface/foundation/access/httpErrors.ts"
import { readJson } from "#interface/foundation/access/readJson.ts"
import { useReading } from "#interface/foundation/loading/useReading.ts"
import { HubEmpty, HubError, HubLoading } from "./HubState.tsx"

/**
 * Keys are in capitals because `ActionLine` raises the status before the lookup: "retard" finds
 * "warning". A status without an entry gets "primary".
 */
const TONES: Readonly<Record<string, string>> = { URGENT: "danger", RETARD: "warning" }

export function MyChargeTab() {
  const {
    data: body,
    error,
    isReading,
    reload,
  } = useReading("/api/board/my-charge", readJson<MyChargeSummary>)
  if (error !== undefined && !isReading)
    return <HubError texte={errorText(error, "charger vos actions à traiter")} retry={() => void reload()} />
  if (!body) return <HubLoading />
  const { total, enRetard, urgentes, operationCount, actions } = body
  return (
    <>
      <dl className="hub-figures">
        <Figure label="Ouvertes" value={total} />
        <Figure label="En retard" value={enRetard} tone="warning" />
        <Figure label="Urgentes" value={urgentes} tone="danger" />
        <Figure label="Projets" value={operationCount} />
      </dl>
      {actions.length === 0 ? (
        <HubEmpty titre="Aucune action à votre charge 🎉">
          Les actions qui vous sont assignées dans les CR apparaîtront ici.
        </HubEmpty>
      ) : (
        <ul className="hub-lines">
          {actions.map((action) => (
            <ActionLine key={action.id} action={action} />
          ))}
        </ul>
      )}
    </>
  )
}

/**
 * The tone is for a value other than zero: 3 late actions get `hub-warning`, 0 stays plain.
 */
function Figure({ label, value, tone }: { label: string; value: number; tone?: string }) {
  return (
    <div>
      <dt>{label}</dt>
      <dd className={tone && value !== 0 ? `hub-${tone}` : undefined}>{value}</dd>
    </div>
  )
}

/** « 07/03/2026 », whatever the hour that may follow and the time zone of the device. */
function writtenDay(date: string): string {
  // "2026-03-07T23:30:00Z" is cut to "2026-03-07", split, reversed and joined as "07/03/2026".
  // Going through a `Date` could show 8 March east of Greenwich.
  return date.slice(0, 10).split("-").reverse().join("/")
}

function ActionLine({ action }: { action: ChargeAction }) {
  const { designation, statut, operationId, operationNom, crId, crNumero, echeance } = action
  // Parts that are missing end up falsy and are filtered out below, so no separator is left
  // dangling. The test against null lets a report number 0 through.
  const context = [
    operationNom,
    crNumero != null && `CR n°${crNumero}`,
    echeance && `échéance ${writtenDay(echeance)}`,
  ]
  const content = (
    <>
      <span className={`hub-dot hub-dot-${TONES[statut?.toUpperCase()] ?? "primary"}`} />
      <span className="hub-action">
        <strong>{designation}</strong>
        <small>{context.filter(Boolean).join(" · ")}</small>
      </span>
    </>
  )
  // The link needs both ids; without one the same content is shown plain. Encoding keeps a slash
  // within an id from adding a segment to the path.
  return (
    <li>
      {crId && operationId ? (
        <Link to={`/chantier/${encodeURIComponent(operationId)}/${encodeURIComponent(crId)}`}>{content}</Link>
      ) : (
        content
      )}
    </li>
  )
}
