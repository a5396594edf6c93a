/*
 * Joins the address, the project list, the active project and the project of the record on screen
 * into one state through projectBarState, then draws a selector and the content from it. The
 * components here decide nothing about which project applies; they only follow that state.
 * Choosing a project sets it active and navigates, which changes the address and so runs the
 * decision again.
 */
import { Suspense, useEffect } from "react"
import { createPortal } from "react-dom"
import { Link, Navigate, useLocation, useNavigate } from "react-router"
import { setActiveProject, useActiveProject } from "#interface/foundation/projects/activeProject.ts"
import { projectSwitchRoute } from "#interface/foundation/projects/projectRoutes.ts"
import { Notice } from "../layout/Notice.tsx"
import { MyProjectsPage } from "../myProjects/MyProjectsPage.tsx"
import { useProjects, type ProjectsContextValue } from "../projects/ProjectsProvider.tsx"
import { FullPageSpinner } from "../routes/FullPageSpinner.tsx"
import { MissingSheet } from "./MissingSheet.tsx"
import { allProjectsRoute, projectBarState, type BarState } from "./projectBarState.ts"
import { ProjectSurface } from "./ProjectSurface.tsx"
import { ProjectSwitcher } from "./ProjectSwitcher.tsx"
import { useRecordProject } from "./useRecordProject.ts"
import "./projectBar.css"

/** Shows the page of the address with the project it is about, or what must be settled before it can show. */
export function ProjectNavigationBar({ menuTarget }: { menuTarget: Element | null }) {
  const projects = useProjects()!
  const { pathname: path, search: query } = useLocation()
  const navigate = useNavigate()
  const activeProject = useActiveProject()
  const recordProject = useRecordProject(path)
  const state = projectBarState({ path, query, projects, activeProject, recordProject })
  const { projectId } = state

  // Only a project found in the list becomes the active one. An unknown id, as in /projet/x, would
  // otherwise be inherited by the next module page. When the list arrives after the page, isListed
  // turns true and the effect runs then.
  const isListed = projects.projets.some(({ id }) => id === projectId)
  useEffect(() => {
    if (projectId && isListed) setActiveProject(projectId)
  }, [projectId, isListed])

  // The hooks stay above this return, because React needs the same hooks in the same order at each
  // render.
  if (!state.selector)
    return (
      <Suspense fallback={<FullPageSpinner />}>
        <ProjectSurface projectId={null} />
      </Suspense>
    )

  // The active project is set before navigating, so a page whose address names no project inherits
  // the new one, not the one being left.
  const openProject = (id: string) => {
    setActiveProject(id)
    void navigate(projectSwitchRoute(path, query, id))
  }
  const selector = (
    <ProjectSelector
      state={state}
      projects={projects}
      choose={(id) => (id ? openProject(id) : void navigate(allProjectsRoute(path, query)))}
    />
  )
  // The portal puts the selector inside menuTarget when there is one; otherwise it stands before
  // the page. It stays outside Suspense, so a page that is still loading does not replace it with
  // the spinner.
  return (
    <>
      {menuTarget ? createPortal(selector, menuTarget) : selector}
      <Suspense fallback={<FullPageSpinner />}>
        <BarContent state={state} projects={projects} openProject={openProject} />
      </Suspense>
    </>
  )
}

function ProjectSelector({
  state: { projectId, tous, tousPossible, ofRecord },
  projects,
  choose,
}: {
  state: BarState
  projects: ProjectsContextValue
  choose(id: string): void
}) {
  // lue is tested first: a list that was read keeps its switcher during a reload or after a failed
  // one. The waiting text and the retry button are for when there is no list to offer.
  if (projects.lue)
    return (
      <ProjectSwitcher
        projets={projects.projets}
        id={tous ? null : projectId}
        tous={tousPossible}
        sansProjet={ofRecord ? "Sans projet associé" : "Choisir un projet"}
        choisir={choose}
      />
    )
  if (projects.loading) return <span className="project-bar-state frame-wait">Chargement du sélecteur…</span>
  return (
    <span className="project-bar-state">
      Sélecteur indisponible{" "}
      <button type="button" title={projects.erreur} onClick={() => void projects.recharger()}>
        Réessayer
      </button>
    </span>
  )
}

function BarContent({
  state: { content, projectId },
  projects,
  openProject,
}: {
  state: BarState
  projects: ProjectsContextValue
  openProject(id: string): void
}) {
  // With replace, the address without a project leaves the history. Otherwise Back from
  // /taches?projectId=12 would land on /taches and be redirected forward again.
  if (typeof content === "object") return <Navigate to={content.redirect} replace />
  switch (content) {
    case "chargement":
      return (
        <Notice>
          <p className="frame-wait">Chargement des projets…</p>
        </Notice>
      )
    case "erreur":
      return (
        <Notice alert>
          <p>{projects.erreur}</p>
          <button type="button" className="frame-button" onClick={() => void projects.recharger()}>
            Réessayer
          </button>
        </Notice>
      )
    case "choix":
      return <MyProjectsPage ouvrir={openProject} />
    case "inaccessible":
      return (
        <Notice alert>
          <p>
            Ce projet est archivé ou n’est plus accessible. <Link to="/projets">Voir mes projets</Link>
          </p>
        </Notice>
      )
    case "sans-fiche":
      // The assertion holds because projectBarState gives "sans-fiche" only once it has found
      // projectId in this same list.
      return <MissingSheet project={projects.projets.find(({ id }) => id === projectId)!} />
    case "page":
      return <ProjectSurface projectId={projectId} />
  }
}
