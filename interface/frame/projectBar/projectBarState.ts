import {
  ALL_PROJECTS_PATHS,
  decodedSegment,
  OPERATION_QUERY_PATHS,
  projectIdFromLocation,
} from "#interface/foundation/projects/projectRoutes.ts"
import type { ProjectList } from "../projects/projectList.ts"

/** Pages about the user or the firm, where no project is at hand. */
const PATHS_WITHOUT_PROJECT = [
  "/demarrage",
  "/settings",
  "/usage",
  "/profil",
  "/mentions-legales",
  "/parametres",
  "/confidentialite",
  "/config-agent",
  "/tableau-de-bord",
]

export interface BarSituation {
  path: string
  /** The query of the route, with or without its "?". */
  query: string
  projects: ProjectList & { lue: boolean; loading: boolean; erreur: string }
  activeProject: string | null
  /** The project that the conversation or the meeting on screen belongs to; null until it is known. */
  recordProject: string | null
}

/** What stands in the place of the page, when the page cannot be shown yet. */
export type BarContent =
  "page" | "chargement" | "erreur" | "choix" | "inaccessible" | "sans-fiche" | { redirect: string }

export interface BarState {
  /** False for a page shown alone. */
  selector: boolean
  projectId: string | null
  /** Every project at once is on screen. */
  tous: boolean
  /** Every project at once is a choice. */
  tousPossible: boolean
  /** The project of the page is that of a record, which may have none. */
  ofRecord: boolean
  content: BarContent
}

const under = (path: string, root: string) => path === root || path.startsWith(`${root}/`)

/** The record whose project decides, for the pages that show one. */
export function recordOfPath(path: string): { kind: "conversation" | "reunion"; id: string } | null {
  const [, page, id] = /^\/(conversation|reunions)\/([^/]+)$/.exec(path) ?? []
  if (!page || !id) return null
  return { kind: page === "conversation" ? "conversation" : "reunion", id: decodedSegment(id) }
}

export function projectBarState(situation: BarSituation): BarState {
  const { path, query, projects, activeProject, recordProject } = situation
  const parameters = new URLSearchParams(query)
  if (PATHS_WITHOUT_PROJECT.some((root) => under(path, root)) || parameters.get("seul") === "1")
    return {
      selector: false,
      projectId: null,
      tous: false,
      tousPossible: false,
      ofRecord: false,
      content: "page",
    }

  const takesQuery = path === "/taches" || path === "/guid"
  const isModule = OPERATION_QUERY_PATHS.includes(path) || takesQuery
  const mayShowAll = ALL_PROJECTS_PATHS.includes(path)
  const tous =
    path === "/board" || path === "/operations" || (mayShowAll && parameters.get("projet") === "tous")
  const ofRecord = recordOfPath(path) !== null
  const named = projectIdFromLocation(path, query)
  const inherited = isModule || path === "/projets" ? activeProject : null
  const projectId = tous ? null : ofRecord ? recordProject : (named ?? inherited)

  const isListed = (id: string | null) => id !== null && projects.projets.some((project) => project.id === id)
  /** Asked of a list that may be behind: a project just made is in the next one. */
  const unless = (isKnown: boolean, otherwise: BarContent) => {
    if (isKnown) return undefined
    if (projects.loading) return "chargement"
    return projects.lue && !projects.erreur ? otherwise : "erreur"
  }

  function content(): BarContent {
    if (isModule && !named && !tous) {
      const missing = unless(isListed(activeProject), "choix")
      if (missing) return missing
      const next = new URLSearchParams(query)
      next.set(takesQuery ? "projectId" : "operation", activeProject!)
      return { redirect: `${path}?${next}` }
    }
    // Most pages read their own data: they need not wait for the list.
    if (projectId === null || ofRecord || path === "/projets") return "page"
    if (!projects.lue && !path.startsWith("/projets/")) return "page"
    const needsSheet = OPERATION_QUERY_PATHS.includes(path) || path.startsWith("/operations/")
    const hasSheet = !needsSheet || projects.operations.some(({ id }) => id === projectId)
    return unless(isListed(projectId), "inaccessible") ?? unless(hasSheet, "sans-fiche") ?? "page"
  }

  return { selector: true, projectId, tous, tousPossible: tous || mayShowAll, ofRecord, content: content() }
}

/** The same page with every project at once. */
export function allProjectsRoute(path: string, query: string): string {
  const next = new URLSearchParams(query)
  for (const name of ["operation", "projectId", "nouvelle"]) next.delete(name)
  next.set("projet", "tous")
  return `${path}?${next}`
}
