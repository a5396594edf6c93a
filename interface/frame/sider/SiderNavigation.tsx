/*
 * Lays out the main navigation from top to bottom: workspace, list of projects, entries of the
 * project at hand, module sections, then administration. The address, the reachable project and
 * the firm's access are gathered into one object, from which siderEntries.ts computes what to show
 * and what is active. A click goes back to the parent through `onNavigate`, except for the
 * administration console, which is opened externally.
 */
import { ShieldCheck } from "lucide-react"
import { Fragment, type ReactNode } from "react"
import { deploymentSettings } from "#interface/foundation/access/deploymentSettings.ts"
import { useAuth } from "#interface/foundation/authentication/AuthProvider.tsx"
import { openExternal } from "#interface/foundation/links/openExternal.ts"
import { useFirmAccess } from "#interface/foundation/rights/firmAccess.ts"
import { useReachableProject } from "../projects/ProjectsProvider.tsx"
import { NavEntry } from "./NavEntry.tsx"
import {
  isMyProjectsActive,
  MY_PROJECTS,
  projectEntries,
  siderSections,
  type SiderEntry,
} from "./siderEntries.ts"
import { WorkspaceSwitcher } from "./WorkspaceSwitcher.tsx"

export interface SiderNavigationProps {
  collapsed: boolean
  pathname: string
  onNavigate(path: string): void
  /** The search of conversations, shown after the discussions. */
  recherche?: ReactNode
}

/**
 * `recherche` hangs on the entry whose key is `discussion`: when the firm's access filters that
 * entry out, the search goes with it.
 */
export function SiderNavigation({ collapsed, pathname, onNavigate, recherche }: SiderNavigationProps) {
  const projectId = useReachableProject()
  const access = useFirmAccess()
  const place = { pathname, projectId, access }

  // React wants `key` given on its own rather than spread, and `path` is no prop of NavEntry, so
  // both are taken out first. An entry with a null path ignores the click.
  const entry = ({ key, path, ...shown }: SiderEntry) => (
    <NavEntry key={key} {...shown} collapsed={collapsed} onClick={() => path && onNavigate(path)} />
  )
  return (
    <nav className="sider-nav" aria-label="Navigation principale">
      <WorkspaceSwitcher collapsed={collapsed} />
      {entry({ ...MY_PROJECTS, isActive: isMyProjectsActive(pathname) })}
      <hr />
      {projectEntries(place).map((shown) => (
        <Fragment key={shown.key}>
          {entry(shown)}
          {shown.key === "discussion" && recherche}
        </Fragment>
      ))}
      {siderSections(place).map(({ key, label, onglets }) => (
        <section key={key} aria-label={label}>
          {collapsed ? <hr /> : <h2>{label}</h2>}
          {onglets.map(entry)}
        </section>
      ))}
      <AdministrationEntry collapsed={collapsed} />
    </nav>
  )
}

function AdministrationEntry({ collapsed }: { collapsed: boolean }) {
  const { administrationUrl } = deploymentSettings
  // `useAuth` stands first in the condition so that the hook runs on every render; placed after
  // the address test, it could be skipped.
  if (!useAuth().user?.superadmin || !administrationUrl) return null
  // A failure here is only logged to the console; the user sees no message.
  const open = () =>
    openExternal(administrationUrl).catch((error) =>
      console.error("[admin] ouverture de la console impossible :", error),
    )
  return (
    <>
      {!collapsed && <hr />}
      <NavEntry Icon={ShieldCheck} label="Admin" collapsed={collapsed} minor onClick={() => void open()} />
    </>
  )
}
