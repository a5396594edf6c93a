import { lazy, type ComponentType } from "react"

/** A page of the signed-in area; one that is not built yet says so under the name given as `bientot`. */
export type PageRoute = { path: string } & ({ page: ComponentType } | { bientot: string })

/**
 * Every page but « Mes projets », one line each. It is mounted without properties and reads its own address:
 *
 *     { path: "/planning", page: lazy(() => import("#interface/planning/PlanningPage.tsx")) },
 */
export const PAGES: PageRoute[] = [
  { path: "/projets/:id", bientot: "Fiche du projet" },
  {
    path: "/projet/:id",
    page: lazy(() => import("#interface/conversation/history/discussions/ProjectDiscussionsPage.tsx")),
  },
  { path: "/guid", page: lazy(() => import("#interface/conversation/new/NewConversationPage.tsx")) },
  {
    path: "/conversation/:id",
    page: lazy(() => import("#interface/conversation/chat/ConversationPage.tsx")),
  },
  { path: "/memoire/:id", bientot: "Mémoire du projet" },
  { path: "/taches", bientot: "Tâches programmées" },

  { path: "/operations", page: lazy(() => import("#interface/projects/hub/ProjectsHub.tsx")) },
  { path: "/operations/:id", bientot: "Tableau de bord" },
  { path: "/operations/:id/fiche", bientot: "Fiche du projet" },
  { path: "/operations/:id/reglages", bientot: "Réglages des comptes rendus" },
  { path: "/operations/:id/point-360/:pointId", bientot: "Point 360°" },
  { path: "/board", bientot: "Synthèse des projets" },

  { path: "/reunions", bientot: "Réunions" },
  { path: "/reunions/:id", bientot: "Réunion libre" },
  { path: "/chantier/:operationId/:crId", bientot: "Compte rendu de chantier" },
  { path: "/planning", bientot: "Planning" },
  { path: "/offres", bientot: "Analyse des offres" },
  { path: "/journal", bientot: "Journal de chantier" },
  { path: "/financier", bientot: "Financier" },
  { path: "/mission-cabinet", bientot: "Mission du cabinet" },
  { path: "/courrier", bientot: "Courrier" },
  { path: "/reserves", bientot: "Suivi des réserves" },

  { path: "/demarrage", page: lazy(() => import("#interface/foundation/authentication/FirstRunSetup.tsx")) },
  { path: "/settings/profil", bientot: "Réglages" },
  { path: "/settings/cabinet", bientot: "Réglages" },
  { path: "/settings/consommation", bientot: "Réglages" },
  { path: "/settings/connecteur", bientot: "Réglages" },
  { path: "/settings/system", bientot: "Réglages" },
  { path: "/settings/confidentialite", bientot: "Réglages" },
  { path: "/settings/about", bientot: "Réglages" },

  // The shared parts of the screens, in development and for their pictures and tests.
  ...(import.meta.env.DEV || import.meta.env.MODE === "examples"
    ? [{ path: "/kit", page: lazy(() => import("#interface/foundation/kit/examples/KitExamples.tsx")) }]
    : []),
]
