/** The theme, the zoom and the names of a few tabs. */
export const appearance = {
  theme: "Thème",
  fontSize: "Taille d’affichage",
  fontSizeDescription: "Agrandit ou réduit toute l’interface.",
  fontSizeReset: "Rétablir",
  lightMode: "Clair",
  darkMode: "Sombre",
  agent: "Agent",
  tools: "Outils",
  email: "E-mail",
  capabilitiesTab: {
    tools: "Outils",
  },
  webui: "Accès web",
  installed: "Installés",
  builtin: "Fournis",
  channels: "Canaux",
} as const
