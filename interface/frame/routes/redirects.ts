/** Addresses of earlier versions, and short ones, by where they lead now. */
export const REDIRECTS: Readonly<Record<string, string>> = {
  "/": "/projets",
  "/tableau-de-bord": "/projets",
  "/usage": "/settings/consommation?section=consommation",
  "/operations/:id/360": "/operations/:id",
  "/profil": "/settings/profil",
  "/mentions-legales": "/settings/about?section=legal",
  "/confidentialite": "/settings/confidentialite?section=confidentialite",
  "/config-agent": "/settings/system",
  "/settings": "/settings/profil",
  "/settings/email": "/settings/profil?section=email",
  "/settings/display": "/settings/system",
  "/settings/webui": "/settings/system",
  "/settings/pet": "/settings/system",
  "/settings/config": "/settings/system",
  "/settings/equipe": "/settings/cabinet?section=equipe",
  "/settings/archives": "/settings/confidentialite?section=archives",
  "/settings/legal": "/settings/about?section=legal",
  "/settings/quota": "/settings/consommation?section=consommation",
  "/settings/dashboard": "/projets",
}

/**
 * The values are last segments under /settings, and some are themselves old addresses that
 * REDIRECTS leads on: `?tab=cgu` gives /settings/legal, which then gives
 * /settings/about?section=legal. Removing such an entry from REDIRECTS would break the tab too.
 */
const SETTINGS_TABS: Readonly<Record<string, string>> = {
  profil: "profil",
  config: "config",
  dashboard: "dashboard",
  quota: "quota",
  confidentialite: "confidentialite",
  cgu: "legal",
}

/** Where the former settings page, which took its tab in the query, leads. */
export function settingsRouteOfTab(tab: string | null): string {
  // The tab comes from the address and can be any text. Object.hasOwn keeps out inherited names:
  // with a plain lookup, `?tab=constructor` would find a function.
  const known = tab !== null && Object.hasOwn(SETTINGS_TABS, tab)
  // No tab, or an unknown one, leads to /settings/profil.
  return `/settings/${known ? SETTINGS_TABS[tab] : "profil"}`
}
