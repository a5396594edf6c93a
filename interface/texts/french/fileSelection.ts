/** The choice of a file or folder, in the web mode. */
export const fileSelection = {
  selectFile: "Sélectionner un fichier",
  selectDirectory: "Sélectionner un dossier",
  pleaseSelectFile: "Veuillez sélectionner un fichier",
  pleaseSelectDirectory: "Veuillez sélectionner un dossier",
} as const
