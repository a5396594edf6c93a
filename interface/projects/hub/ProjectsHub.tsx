import { Activity, useEffect, useState, type ReactNode } from "react"
import { useLocation, useNavigate } from "react-router"
import { notifyProjectsChanged } from "#interface/foundation/projects/projectsChanged.ts"
import { useProjects } from "#interface/frame/projects/ProjectsProvider.tsx"
import { CompaniesTab } from "./CompaniesTab.tsx"
import { EMPTY_FORM } from "./createOperation.ts"
import { CreationForm } from "./CreationForm.tsx"
import { MyChargeTab } from "./MyChargeTab.tsx"
import { OperationCards } from "./OperationCards.tsx"
import "../projectTile.css"
import "./hub.css"

const TABS = [
  ["operations", "Projets"],
  ["entreprises", "Entreprises"],
  ["charge", "Ma charge"],
] as const

/** The project that sent the user here for its site sheet. */
interface HubState {
  creerDepuisProjet?: { id: string; nom: string; localisation: string }
}

/** The sites of the firm, the companies at work on them, and what the user has to do there. */
export default function ProjectsHub() {
  const source = (useLocation().state as HubState | null)?.creerDepuisProjet
  const navigate = useNavigate()
  const { recharger } = useProjects()!
  const [tab, setTab] = useState<(typeof TABS)[number][0]>("operations")
  const [form, setForm] = useState(() => ({
    ...EMPTY_FORM,
    nom: source?.nom ?? "",
    localisation: source?.localisation ?? "",
  }))
  const [creation, setCreation] = useState<{ projetId?: string } | null>(
    source ? { projetId: source.id } : null,
  )

  // The counts of the cards change with each lot and report, of which nobody tells the list.
  useEffect(() => void recharger(), [recharger])

  const created = (id: string | undefined) => {
    setForm(EMPTY_FORM)
    setCreation(null)
    notifyProjectsChanged()
    // Who was sent here for one sheet has no use for this page on the way back.
    if (id) void navigate(`/projets/${encodeURIComponent(id)}`, { replace: source !== undefined })
  }

  return (
    <div className="frame-page">
      <header className="frame-page-head">
        <div>
          <p className="frame-overline">Orvel · Projets</p>
          <h1>Projets</h1>
          <p>Projets, entreprises et charge — le pilotage BTP transverse.</p>
        </div>
        {tab === "operations" && (
          <button
            type="button"
            className={creation ? "frame-button" : "frame-button frame-button-primary"}
            onClick={() => setCreation(creation ? null : {})}
          >
            {creation ? "Annuler" : "+ Nouveau projet"}
          </button>
        )}
      </header>
      <div className="hub-tabs">
        {TABS.map(([key, label]) => (
          <button key={key} type="button" aria-pressed={tab === key} onClick={() => setTab(key)}>
            {label}
          </button>
        ))}
      </div>
      <Tab shown={tab === "operations"}>
        {creation && (
          <CreationForm form={form} change={setForm} projetId={creation.projetId} created={created} />
        )}
        <OperationCards isCreating={creation !== null} />
      </Tab>
      <Tab shown={tab === "entreprises"}>
        <CompaniesTab />
      </Tab>
      <Tab shown={tab === "charge"}>
        <MyChargeTab />
      </Tab>
    </div>
  )
}

/** Reads nothing before it is shown, and keeps what it showed. */
function Tab({ shown, children }: { shown: boolean; children: ReactNode }) {
  return <Activity mode={shown ? "visible" : "hidden"}>{children}</Activity>
}
