/*
 * Lists the user's projects, with a search, a way to create one and a shortcut to the last one
 * used. The projects context supplies the list, its loading and error states and the reload; the
 * page itself holds only the search text. Cards, shortcut and creation dialog all end in `open`,
 * which makes the project active, then hands its id to the caller or goes to its page. The search
 * text and the list pass through `projectCards`, and the resulting cards are drawn in grids of 24.
 */
import { ArrowRight, FolderPlus, Search } from "lucide-react"
import { useMemo, useState } from "react"
import { Link, useNavigate } from "react-router"
import { setActiveProject, useActiveProject } from "#interface/foundation/projects/activeProject.ts"
import { useFirmAccess } from "#interface/foundation/rights/firmAccess.ts"
import type { ProjectListEntry } from "../projects/projectList.ts"
import { useProjects, type ProjectsContextValue } from "../projects/ProjectsProvider.tsx"
import { ProjectMonogram } from "../projects/ProjectMonogram.tsx"
import { useScreenfulFirst } from "../projects/useScreenfulFirst.ts"
import { createProjectDialog } from "./createProjectDialog.tsx"
import { ProjectCard } from "./ProjectCard.tsx"
import { projectCards } from "./projectCards.ts"
import "#interface/projects/projectTile.css"
import "./myProjects.css"

/** The user's projects; with `ouvrir`, the choice of one for the page that asked. */
export function MyProjectsPage({ ouvrir }: { ouvrir?: (id: string) => void }) {
  const projects = useProjects()
  // Without a projects context nothing is rendered, so MyProjects can take its value as given and
  // call its hooks unconditionally.
  return projects && <MyProjects projects={projects} ouvrir={ouvrir} />
}

function MyProjects({ projects, ouvrir }: { projects: ProjectsContextValue; ouvrir?: (id: string) => void }) {
  const { projets, lue, loading, erreur, dernier, recharger } = projects
  const navigate = useNavigate()
  // Only an explicit `false` forbids it: while the access is unknown, or lacks this field,
  // creation is offered.
  const mayCreate = useFirmAccess()?.creerProjet !== false
  const [search, setSearch] = useState("")

  const open = (id: string) => {
    // Comes before the hand-over, so the caller's function or the change of route runs after the
    // active project was set.
    setActiveProject(id)
    if (ouvrir) ouvrir(id)
    else void navigate(`/projets/${encodeURIComponent(id)}`)
  }
  const create = () =>
    createProjectDialog(({ id }) => {
      // Not awaited: the new project opens while the list is still being reloaded.
      void recharger()
      open(id)
    })

  // An empty list counts only once `lue` is true; before that, a list still loading would pass for
  // a user without projects.
  const isEmpty = lue && projets.length === 0
  // One button for two places: the head of the page, or the invitation shown when there are no
  // projects. Without the right to create it is `false`, which React renders as nothing.
  const creation = mayCreate && (
    <button type="button" className="frame-button frame-button-primary" onClick={create}>
      + Nouveau projet
    </button>
  )
  return (
    <div className="frame-page">
      <header className="frame-page-head">
        <div>
          <p className="frame-overline">Orvel · Votre espace de travail</p>
          <h1>Mes projets</h1>
          <p>Retrouvez la fiche de chaque projet, ses intervenants et ses documents.</p>
        </div>
        {!isEmpty && creation}
      </header>
      {!isEmpty && <ProjectTools search={search} setSearch={setSearch} />}
      {!lue && loading && (
        <p className="frame-wait" role="status">
          Chargement de vos projets…
        </p>
      )}
      {erreur && (
        <div className="frame-error" role="alert">
          <p>{erreur}</p>
          <button type="button" className="frame-button" onClick={() => void recharger()}>
            Réessayer
          </button>
        </div>
      )}
      {isEmpty && (
        <div className="my-projects-first">
          <FolderPlus aria-hidden size={32} strokeWidth={1.5} />
          <p>Créez votre premier projet pour commencer.</p>
          {creation}
        </div>
      )}
      {lue && !isEmpty && <ProjectChoice projets={projets} dernier={dernier} search={search} open={open} />}
    </div>
  )
}

/**
 * The field is controlled by MyProjects, which hands the same text to the cards.
 */
function ProjectTools({ search, setSearch }: { search: string; setSearch(search: string): void }) {
  return (
    <div className="my-projects-tools">
      <label className="frame-search">
        <Search aria-hidden size={16} strokeWidth={1.75} />
        <input
          type="search"
          aria-label="Rechercher un projet"
          placeholder="Rechercher un projet ou un lieu…"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
      </label>
      <Link className="frame-link" to="/board">
        Synthèse des projets →
      </Link>
    </div>
  )
}

/** Full rows, in one column as in two or three. */
const SCREENFUL = 24

/**
 * Cuts the cards into slices of 24 in their order, the last one as short as need be: 50 cards give
 * 24, 24 and 2, and an empty list gives no grid.
 */
function screenfuls(cards: readonly ProjectListEntry[]): ProjectListEntry[][] {
  return Array.from({ length: Math.ceil(cards.length / SCREENFUL) }, (_, index) =>
    cards.slice(index * SCREENFUL, (index + 1) * SCREENFUL),
  )
}

interface ProjectChoiceProps {
  projets: readonly ProjectListEntry[]
  dernier: string | null
  search: string
  open(id: string): void
}

function ProjectChoice({ projets, dernier, search, open }: ProjectChoiceProps) {
  const active = useActiveProject()
  // The active project goes before `dernier`. An id that is not in the list finds nothing, and
  // when neither is found the shortcut is left out.
  const resumed = projets.find(({ id }) => id === active) ?? projets.find(({ id }) => id === dernier)
  // Computed anew only when the list or the search changes, so useScreenfulFirst receives the same
  // array on other renders.
  const cards = useMemo(() => projectCards(projets, search), [projets, search])
  const shown = useScreenfulFirst(cards, SCREENFUL)
  // Spaces alone are no search, so the shortcut stays in view.
  const isSearching = search.trim() !== ""
  return (
    <>
      {resumed && !isSearching && (
        <button type="button" className="my-projects-resume" onClick={() => open(resumed.id)}>
          <ProjectMonogram name={resumed.name} isCurrent />
          <span>
            <small>Reprendre mon dernier projet</small>
            <strong>{resumed.name}</strong>
          </span>
          <ArrowRight aria-hidden size={18} strokeWidth={1.75} />
        </button>
      )}
      <p className="my-projects-count" role="status">
        {cards.length === 0
          ? "Aucun projet ne correspond à votre recherche."
          : `${cards.length} ${cards.length > 1 ? "projets" : "projet"}`}
      </p>
      {screenfuls(shown).map((screenful, index) => (
        <div key={index} className="my-projects-grid">
          {screenful.map((project) => (
            <ProjectCard key={project.id} project={project} open={open} />
          ))}
        </div>
      ))}
    </>
  )
}
