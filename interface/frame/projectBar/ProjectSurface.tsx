/*
 * Renders the routed page under a key taken from its address, and offers it a context to read and
 * change its query. When the key changes, React discards the page and mounts a new one.
 */
import { useMemo } from "react"
import { Outlet, useLocation, useNavigate } from "react-router"
import { pageKey } from "../layout/pageKey.ts"
import { QueryParametersContext } from "./queryParameters.ts"

/** The page itself. It begins anew for another address, and keeps its state through its own tabs. */
export function ProjectSurface({ projectId }: { projectId: string | null }) {
  const { pathname, search, state } = useLocation()
  const navigate = useNavigate()
  // Memoized so that readers of the context render again only when the location changes.
  const parameters = useMemo(
    () => ({
      search,
      choisir(name: string, value: string) {
        const next = new URLSearchParams(search)
        if (next.get(name) === value) return
        next.set(name, value)
        // Replaces the history entry and passes the router state on, so changing tabs adds no step
        // to Back and loses nothing the page was opened with.
        void navigate({ pathname, search: `?${next}` }, { replace: true, state })
      },
    }),
    [pathname, search, state, navigate],
  )
  return (
    <QueryParametersContext value={parameters}>
      <div key={pageKey(pathname, search)} className="project-surface" data-projet={projectId ?? undefined}>
        <Outlet />
      </div>
    </QueryParametersContext>
  )
}
