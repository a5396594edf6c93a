/** Module screens that take the project as the query `operation`. */
export const OPERATION_QUERY_PATHS: readonly string[] = [
  "/offres",
  "/financier",
  "/mission-cabinet",
  "/reserves",
  "/journal",
  "/planning",
  "/courrier",
  "/reunions",
]

/** Screens that may show every project at once. */
export const ALL_PROJECTS_PATHS: readonly string[] = ["/courrier", "/reunions", "/taches"]

export function decodedSegment(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    return segment
  }
}

/** The project that an address of the interface names. */
export function projectIdFromLocation(path: string, query: string): string | null {
  const segment = /^\/(?:projets?|memoire|operations|chantier)\/([^/]+)/.exec(path)?.[1]
  if (segment) return decodedSegment(segment)
  const parameters = new URLSearchParams(query)
  return parameters.get("operation") ?? parameters.get("projectId") ?? parameters.get("nouvelle")
}

/** The route that shows the same screen for another project. */
export function projectSwitchRoute(path: string, query: string, projectId: string): string {
  const id = encodeURIComponent(projectId)
  const under = (root: string) => path.startsWith(`${root}/`)
  const current = new URLSearchParams(query)

  if (path === "/projets" || under("/projets")) {
    return current.get("onglet") === "documents" ? `/projets/${id}?onglet=documents` : `/projets/${id}`
  }
  if (under("/memoire")) return `/memoire/${id}`
  if (under("/chantier") || under("/reunions")) return `/reunions?operation=${id}`
  if (path === "/operations" || under("/operations") || path === "/board") {
    const page = /\/(?:reglages|fiche)$/.exec(path)?.[0] ?? ""
    return `/operations/${id}${page}`
  }
  if (OPERATION_QUERY_PATHS.includes(path)) {
    const next = new URLSearchParams({ operation: projectId })
    for (const name of ["vue", "type", "onglet"]) {
      const value = current.get(name)
      if (value !== null) next.set(name, value)
    }
    return `${path}?${next}`
  }
  if (path === "/taches" || path === "/guid") return `${path}?projectId=${id}`
  return `/projet/${id}`
}

/** Where a module's entry leads: to the project at hand, or to the choice of one. */
export function projectModuleRoute(path: string, projectId: string | null): string {
  return projectId ? projectSwitchRoute(path, "", projectId) : "/projets"
}
