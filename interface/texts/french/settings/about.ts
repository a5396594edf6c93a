/** The about page: the application, then where to write to us. */
export const about = {
  appDescription: "Orvel, l'assistant de la maîtrise d'œuvre — CCTP, DPGF, chiffrage et suivi de chantier",
  helpDocumentation: "Aide",
  updateLog: "Nouveautés",
  feedback: "Donner votre avis",
  bugReport: "Signaler un bug",
} as const

/** Its links to us. */
export const links = {
  contactMe: "Nous contacter",
  officialWebsite: "Site officiel",
  checkForUpdates: "Rechercher une mise à jour",
  includePrereleaseUpdates: "Proposer aussi les versions d’essai",
} as const
