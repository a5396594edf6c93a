/** The screens that a link of a text may open in place; every other address leaves the application. */
export const INTERNAL_LINK_ROUTES: ReadonlySet<string> = new Set([
  "financier",
  "mission-cabinet",
  "journal",
  "reserves",
  "planning",
  "offres",
  "operations",
  "reunions",
  "chantier",
  "board",
  "taches",
  "memoire",
  "projet",
  "projets",
  "courrier",
  "settings",
])

export function internalRouteOf(address: string): string | undefined {
  const route = address.trim()
  const screen = /^#\/([^/?#]*)/.exec(route)?.[1]
  return screen !== undefined && INTERNAL_LINK_ROUTES.has(screen) ? route : undefined
}

/** Follows a link that was pressed, within the application or outside. */
export function routeMarkdownLink(
  address: string | null | undefined,
  openExternal: (address: string) => Promise<void>,
  resolvedAddress?: string,
): "interne" | "externe" | undefined {
  const route = internalRouteOf(address ?? "")
  if (route) {
    window.location.hash = route.slice(1)
    return "interne"
  }
  const outside = resolvedAddress || address
  if (!outside) return undefined
  openExternal(outside).catch((error: unknown) => console.error("Échec de l'ouverture du lien", error))
  return "externe"
}
