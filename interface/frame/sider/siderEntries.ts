/*
 * Computes the content of the sider as plain data, without React state, from the address, the
 * project at hand and the firm's access. `projectEntries` builds the fixed entries of a project,
 * and `siderSections` turns the SECTIONS table into sections of the same entry shape. Both filter
 * by key through `moduleVisible`, so a key is also the name under which access is checked.
 * SiderNavigation renders the results in the order given here.
 */
import {
  BookOpenText,
  BrainCircuit,
  CalendarClock,
  ChartGantt,
  Euro,
  FileArchive,
  FolderKanban,
  LayoutDashboard,
  ListChecks,
  Mail,
  MessagesSquare,
  Scale,
  Stamp,
  UsersRound,
  Wallet,
  type LucideIcon,
} from "lucide-react"
import { projectModuleRoute } from "#interface/foundation/projects/projectRoutes.ts"
import { moduleVisible, type FirmAccess } from "#interface/foundation/rights/firmAccess.ts"

export const BETA_LABEL = "Bêta"

export interface SiderEntry {
  key: string
  label: string
  Icon: LucideIcon
  /** Null for an entry that leads nowhere for now. */
  path: string | null
  isActive: boolean
  disabled?: boolean
  /** Tells why the entry is disabled. */
  hint?: string
  /** Announced, and still to be made. */
  enDev?: boolean
  mention?: string
}

export interface SiderSection {
  key: string
  label: string
  onglets: SiderEntry[]
}

interface Place {
  pathname: string
  projectId: string | null
  access: FirmAccess | null
}

/**
 * Lacks `isActive`, which the caller adds from `isMyProjectsActive`.
 */
export const MY_PROJECTS = { key: "projets", label: "Mes projets", Icon: FolderKanban, path: "/projets" }

/**
 * The three roots must match exactly: `/operations` belongs here, while `/operations/7` marks the
 * dashboard of that project instead. Any address ending in `/fiche` counts too.
 */
export function isMyProjectsActive(pathname: string): boolean {
  return (
    ["/projets", "/board", "/operations"].includes(pathname) ||
    pathname.startsWith("/projets/") ||
    pathname.endsWith("/fiche")
  )
}

/** The entries of the project at hand. */
export function projectEntries({ pathname, projectId, access }: Place): SiderEntry[] {
  // Stays null without a project, which sends the dashboard and the discussions to `/projets` and
  // leaves Mémoire disabled with a null path.
  const id = projectId && encodeURIComponent(projectId)
  // Plain prefix test, hence the closing slash in `/projet/` below: without it, the list at
  // `/projets` would mark Discussions as active.
  const begins = (...roots: string[]) => roots.some((root) => pathname.startsWith(root))
  const entries: SiderEntry[] = [
    {
      key: "board",
      label: "Tableau de bord",
      Icon: LayoutDashboard,
      path: id ? `/operations/${id}` : "/projets",
      isActive: /^\/operations\/[^/]+$/.test(pathname),
    },
    {
      key: "discussion",
      label: "Discussions",
      Icon: MessagesSquare,
      path: id ? `/projet/${id}` : "/projets",
      isActive: begins("/projet/", "/conversation", "/guid"),
    },
    {
      key: "memoire",
      label: "Mémoire",
      Icon: BrainCircuit,
      path: id && `/memoire/${id}`,
      isActive: begins("/memoire"),
      disabled: !id,
      hint: "Mémoire — sélectionnez d’abord un projet",
    },
    {
      key: "taches",
      label: "Tâches programmées",
      Icon: CalendarClock,
      path: projectModuleRoute("/taches", projectId),
      isActive: begins("/taches"),
    },
  ]
  // Filtering comes last, so adding an entry above also means choosing a key that `moduleVisible`
  // can judge.
  return entries.filter(({ key }) => moduleVisible(access, key))
}

interface Module {
  key: string
  label: string
  Icon: LucideIcon
  /** Absent while the module is still to be made. */
  path?: string
  /** Other addresses where the module is on screen. */
  also?: string
  mention?: string
}

/**
 * The order here is the order on screen. `financier` appears in two sections, so one access
 * decision governs both entries; within a section keys must stay unique, since they become React
 * keys.
 */
const SECTIONS: readonly { key: string; label: string; modules: readonly Module[] }[] = [
  {
    key: "preparation",
    label: "Préparation & consultation",
    modules: [
      { key: "planning", label: "Planning", Icon: ChartGantt, path: "/planning", mention: BETA_LABEL },
      { key: "offres", label: "Analyse des offres", Icon: Scale, path: "/offres" },
    ],
  },
  {
    key: "execution",
    label: "Exécution",
    modules: [
      { key: "visas", label: "Visas", Icon: Stamp },
      { key: "reunion", label: "Réunions", Icon: UsersRound, path: "/reunions", also: "/chantier" },
      { key: "journal", label: "Journal de chantier", Icon: BookOpenText, path: "/journal" },
      { key: "financier", label: "Financier", Icon: Euro, path: "/financier" },
      { key: "courrier", label: "Courrier", Icon: Mail, path: "/courrier" },
      { key: "reserves", label: "Suivi des réserves", Icon: ListChecks, path: "/reserves" },
      { key: "doe", label: "DOE", Icon: FileArchive },
    ],
  },
  {
    key: "cabinet",
    label: "Cabinet",
    modules: [{ key: "financier", label: "Mission du cabinet", Icon: Wallet, path: "/mission-cabinet" }],
  },
]

/** The modules by phase of the works, as far as the firm opens them to the user. */
export function siderSections({ pathname, projectId, access }: Place): SiderSection[] {
  // A module without `path` gets a null path and `enDev`, which NavEntry renders as disabled. The
  // active test is a prefix match on `path` or `also`: `/chantier/7/3` marks « Réunions ».
  // Sections are filtered after their modules, so one whose modules are all hidden leaves no empty
  // title.
  return SECTIONS.map(({ key, label, modules }) => ({
    key,
    label,
    onglets: modules
      .filter((module) => moduleVisible(access, module.key))
      .map(({ path, also, ...shown }) => ({
        ...shown,
        path: path ? projectModuleRoute(path, projectId) : null,
        isActive: [path, also].some((root) => root !== undefined && pathname.startsWith(root)),
        enDev: path === undefined,
      })),
  })).filter(({ onglets }) => onglets.length > 0)
}
