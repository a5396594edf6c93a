/**
 * English texts for several settings pages: tab titles, each nested under the key of its page, the
 * state of the command-line agent, and a notice about skill sources.
 */
export const settingsPages = {
  noExternalSources: "No other source of skills on this computer",
  orvelrs: {
    available: "Command-line agent available",
    notFound: "Command-line agent not found",
    version: "Version",
    path: "Location",
    providerNote: "It uses the models set up in Orvel.",
  },
  profil: {
    tabTitle: "Profile",
  },
  quota: {
    tabTitle: "Usage",
  },
  dashboard: {
    tabTitle: "Dashboard",
  },
  config: {
    tabTitle: "Configuration",
  },
  confidentialite: {
    tabTitle: "Privacy",
  },
}
