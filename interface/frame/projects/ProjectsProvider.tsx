import { createContext, use, useEffect, useMemo, type ReactNode } from "react"
import { useAuth } from "#interface/foundation/authentication/AuthProvider.tsx"
import { useReading } from "#interface/foundation/loading/useReading.ts"
import { setActiveProject, useActiveProject } from "#interface/foundation/projects/activeProject.ts"
import { onWindowEvent } from "#interface/foundation/state/windowEvents.ts"
import { userGet, userSet } from "#interface/foundation/storage/userStorage.ts"
import { tellFirstPageShown } from "../routes/firstPage.ts"
import { loadFailureText, loadProjects } from "./loadProjects.ts"
import type { ProjectList } from "./projectList.ts"

const LAST_PROJECT_KEY = "orvel_dernier_projet"

export interface ProjectsContextValue extends ProjectList {
  /** Whether the list was read for this user; a later reading keeps the previous one on screen until it ends. */
  lue: boolean
  loading: boolean
  /** What to tell when the last reading failed; empty otherwise. */
  erreur: string
  /** The project the user worked on last, in any window. */
  dernier: string | null
  recharger(): Promise<void>
}

const NONE: ProjectList = { projets: [], operations: [] }

export const ProjectsContext = createContext<ProjectsContextValue | null>(null)

/** Null outside the signed-in area. */
export function useProjects(): ProjectsContextValue | null {
  return use(ProjectsContext)
}

export function ProjectsProvider({ children }: { children: ReactNode }) {
  const userId = useAuth().user?.id
  const { data, error, isReading, reload } = useReading(userId, loadProjects)
  useEffect(() => onWindowEvent("orvel:projets-changes", () => void reload()), [reload])
  useEffect(() => void (isReading || tellFirstPageShown()), [isReading])

  const { projets, operations } = data ?? NONE
  const erreur = error === undefined || isReading ? "" : loadFailureText(error)
  const dernier = useLastProject(userId, data !== undefined && !isReading && !erreur, projets)
  const value = useMemo(
    () => ({
      projets,
      operations,
      lue: data !== undefined,
      loading: isReading,
      erreur,
      dernier,
      recharger: reload,
    }),
    [projets, operations, data, isReading, erreur, dernier, reload],
  )
  return <ProjectsContext value={value}>{children}</ProjectsContext>
}

/** Keeps the window on a project of the list: its own, else the one the user worked on last. */
function useLastProject(userId: string | undefined, settled: boolean, projets: ProjectList["projets"]) {
  const active = useActiveProject()
  const isListed = (id: string | null) => projets.some((project) => project.id === id)
  const isActiveListed = isListed(active)
  const dernier = isActiveListed ? active : userGet(LAST_PROJECT_KEY, userId)
  const isLastListed = isListed(dernier)

  useEffect(() => {
    if (!settled || !userId || !dernier) return
    if (isActiveListed) userSet(LAST_PROJECT_KEY, userId, dernier)
    else if (isLastListed) setActiveProject(dernier)
  }, [settled, userId, dernier, isActiveListed, isLastListed])

  return dernier
}

/** The window's project for what leads to it; null once the list shows that it was archived, deleted or closed. */
export function useReachableProject(): string | null {
  const active = useActiveProject()
  const projects = useProjects()
  const isGone = projects?.lue && !projects.projets.some(({ id }) => id === active)
  return isGone ? null : active
}
