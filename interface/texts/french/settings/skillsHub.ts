/** The title of the settings, and the skills that all agents share. */
export const skillsHub = {
  title: "Réglages",
  skillsHub: {
    title: "Compétences",
    description: "Gérez au même endroit les compétences de tous vos agents.",
    manageInHub: "Gérer les compétences",
    recommend: "Proposer des compétences",
    recommendSuccess: "Compétences proposées : {{count}}",
    noRecommendations: "Aucune compétence à proposer",
    exportAlreadyExists: "Cette compétence est déjà présente dans le dossier choisi",
  },
} as const
