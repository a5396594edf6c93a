/** The user’s account, at the foot of the preferences. */
export const account = {
  title: "Compte",
  signedInAs: "Connecté en tant que {{username}}",
  logout: "Se déconnecter",
  deleteTitle: "Supprimer le compte",
  deleteDesc: "Votre compte et ses données en ligne sont supprimés.",
  delete: "Supprimer mon compte",
  deleteConfirmTitle: "Supprimer votre compte ?",
  deleteConfirmContent: "Vous ne pourrez plus vous connecter avec ce compte.",
  deleteConfirmOk: "Supprimer le compte",
  deleteSuccess: "Compte désactivé. Ses données seront effacées dans {{days}} jours.",
  deleteFailed: "Le compte n’a pas pu être supprimé",
} as const
