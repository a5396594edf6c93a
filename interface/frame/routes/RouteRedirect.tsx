import { generatePath, Navigate, useLocation, useParams } from "react-router"
import { settingsRouteOfTab } from "./redirects.ts"

/** Leads elsewhere, with the parameters of the address; the way back skips this one. */
export function RouteRedirect({ to }: { to: string }) {
  const parameters = useParams()
  return <Navigate to={generatePath(to, parameters)} replace />
}

export function ParametresRedirect() {
  const tab = new URLSearchParams(useLocation().search).get("tab")
  return <Navigate to={settingsRouteOfTab(tab)} replace />
}
