/** Every refusal of the access to project files, as screens show it. */
export const FILE_ACCESS_MESSAGES = {
  sansProjet: "Ce fichier n’est rattaché à aucun projet : Orvel ne peut pas le lire.",
  chemin: "Ce chemin ne désigne pas un fichier du projet.",
  pontAbsent: "L’accès aux fichiers du projet est indisponible sur ce poste.",
  enregistrementAbsent: "L’enregistrement sur l’ordinateur est indisponible sur ce poste.",
  imageTropLourde: "Cette image dépasse 20 Mo : Orvel ne l’affiche pas. Ouvrez-la depuis votre dossier.",
  texteTropLourd: "Ce fichier dépasse 2 Mo : Orvel ne l’affiche pas. Ouvrez-le depuis votre dossier.",
  copieTropLourde:
    "Ce fichier dépasse 64 Mo : Orvel ne peut pas en enregistrer une copie. Copiez-le depuis votre dossier.",
  pasUneImage: "Ce fichier n’est pas une image.",
  pasUnTexte: "Ce fichier n’est pas un texte : Orvel ne peut pas l’afficher. Ouvrez-le depuis votre dossier.",
  html: "Orvel n’affiche pas les fichiers HTML. Ouvrez-le depuis votre dossier, dans votre navigateur.",
} as const

export function fileAccessError(refusal: keyof typeof FILE_ACCESS_MESSAGES): Error {
  return new Error(FILE_ACCESS_MESSAGES[refusal])
}

/** The text of a failure that a screen may show as it is; for any other it has its own. */
export function knownFileErrorText(error: unknown): string | undefined {
  const known: readonly string[] = Object.values(FILE_ACCESS_MESSAGES)
  return error instanceof Error && known.includes(error.message) ? error.message : undefined
}
