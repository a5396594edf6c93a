/** Other skill sources, the command-line agent, and the titles of a few pages. */
export const settingsPages = {
  noExternalSources: "Aucune autre source de compétences sur ce poste",
  orvelrs: {
    available: "Agent en ligne de commande disponible",
    notFound: "Agent en ligne de commande introuvable",
    version: "Version",
    path: "Emplacement",
    providerNote: "Il utilise les modèles configurés dans Orvel.",
  },
  profil: {
    tabTitle: "Profil",
  },
  quota: {
    tabTitle: "Consommation",
  },
  dashboard: {
    tabTitle: "Tableau de bord",
  },
  config: {
    tabTitle: "Configuration",
  },
  confidentialite: {
    tabTitle: "Confidentialité",
  },
} as const
