/*
 * Lists the companies read from `/api/board/entreprises`, one line each with a health dot and
 * counts. `useReading` supplies the answer, the error and the way to read again; the tab turns
 * them, in this order, into an error, a wait, an empty notice or the list.
 */
import type { CompanySummary } from "#common/projects/board.ts"
import { errorText } from "#interface/foundation/access/httpErrors.ts"
import { readJson } from "#interface/foundation/access/readJson.ts"
import { useReading } from "#interface/foundation/loading/useReading.ts"
import { HubEmpty, HubError, HubLoading } from "./HubState.tsx"

const HEALTH: Readonly<Record<string, { label: string; tone: string }>> = {
  GREEN: { label: "Sain", tone: "success" },
  ORANGE: { label: "Vigilance", tone: "warning" },
  YELLOW: { label: "Vigilance", tone: "warning" },
  RED: { label: "Critique", tone: "danger" },
}

export function CompaniesTab() {
  const {
    data: body,
    error,
    isReading,
    reload,
  } = useReading("/api/board/entreprises", readJson<{ items: CompanySummary[] }>)
  // During a new attempt the error gives way to the wait, or to the list if `data` is there.
  if (error !== undefined && !isReading)
    return <HubError texte={errorText(error, "charger les entreprises")} retry={() => void reload()} />
  if (!body) return <HubLoading />
  if (body.items.length === 0)
    return (
      <HubEmpty titre="Aucune entreprise">
        Les entreprises apparaissent dès qu'un lot leur est attribué dans un projet.
      </HubEmpty>
    )
  return (
    <ul className="hub-lines">
      {body.items.map((company) => (
        <CompanyLine key={company.nom} company={company} />
      ))}
    </ul>
  )
}

/**
 * Open, late and urgent counts are left out at zero. The `> 0` matters: React would print a bare
 * 0.
 */
function CompanyLine({ company }: { company: CompanySummary }) {
  const { nom, healthScore, operationsCount, ouvertes, retard, urgent, clos } = company
  // A score without an entry is shown as it came: `GREEN` gives "Sain" and `hub-dot-success`,
  // while "X" would give "X" and `hub-dot-neutral`.
  const { label, tone } = HEALTH[healthScore] ?? { label: healthScore, tone: "neutral" }
  return (
    <li>
      <span className={`hub-dot hub-dot-${tone}`} title={label} role="img" aria-label={label} />
      <strong title={nom}>{nom}</strong>
      <span className="hub-counts">
        <span>{operationsCount} op.</span>
        {ouvertes > 0 && <span>{ouvertes} ouv.</span>}
        {retard > 0 && <span className="hub-warning">{retard} retard</span>}
        {urgent > 0 && <span className="hub-danger">{urgent} urgent</span>}
        <span>{clos} soldées</span>
      </span>
    </li>
  )
}
