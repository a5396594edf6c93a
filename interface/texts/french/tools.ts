/** The names of the tools that an agent uses. */
export const tools = {
  unknownFile: "Fichier inconnu",
  newFile: "Nouveau fichier",
  deletedFile: "Fichier supprimé",
  modified: "Modifié",
  fileChanges: "Modifications de fichiers",
  shell: {
    displayName: "Commande",
    description: "Exécute une commande sur ce poste",
  },
  fileOps: {
    displayName: "Fichiers",
    description: "Lit et écrit des fichiers",
  },
  webSearch: {
    displayName: "Recherche web",
    description: "Cherche des informations sur le web",
  },
  mcp: {
    generic: {
      displayName: "Outil {{toolName}}",
      description: "Utilise l’outil {{toolName}} d’un serveur d’outils",
    },
  },
  unknown: {
    displayName: "Outil inconnu",
    description: "Cet outil n’est pas connu de l’application",
  },
} as const
