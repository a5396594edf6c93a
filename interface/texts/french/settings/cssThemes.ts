/** Themes written in CSS. */
export const cssThemes = {
  cssSettings: "Thèmes CSS",
  cssTheme: {
    selectOrCustomize: "Choisissez un thème ou écrivez le vôtre",
    addManually: "Écrire un thème",
    default: "Par défaut",
    addToPreset: "Ajouter aux thèmes",
    editTheme: "Modifier le thème",
    previewCover: "Image d’aperçu",
    name: "Nom",
    namePlaceholder: "Nom du thème",
    cssCode: "Code CSS",
    applied: "Thème « {{name}} » appliqué",
    applyFailed: "Le thème n’a pas pu être appliqué",
    cleared: "Thème retiré",
    deleteConfirm: "Supprimer ce thème ?",
  },
} as const
