import type { ReactNode } from "react"
import { Navigate, useLocation } from "react-router"
import { useAuth } from "#interface/foundation/authentication/AuthProvider.tsx"
import { isSetupCompleted } from "#interface/foundation/authentication/firstRun/setupMark.ts"
import { storageUsable } from "#interface/foundation/storage/userStorage.ts"
import { ProjectsProvider } from "../projects/ProjectsProvider.tsx"
import { FullPageSpinner } from "./FullPageSpinner.tsx"

/** Nobody goes further without signing in, then without having been through the first-run setup. */
export function ProtectedLayout({ layout }: { layout: ReactNode }) {
  const { status, user } = useAuth()
  const { pathname } = useLocation()
  if (status === "checking") return <FullPageSpinner />
  if (status !== "authenticated") return <Navigate to="/login" replace />
  // A computer that keeps nothing would ask for the setup for ever.
  if (pathname !== "/demarrage" && storageUsable() && !isSetupCompleted(user?.id))
    return <Navigate to="/demarrage" replace />
  return <ProjectsProvider>{layout}</ProjectsProvider>
}
