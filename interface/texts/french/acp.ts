/** An outside agent: its sign-in and its send box. */
export const acp = {
  auth: {
    failed:
      "La connexion à {{backend}} a échoué.\n\n{{error}}\n\nVérifiez votre compte dans les réglages, puis réessayez.",
    console_error: "Échec d’authentification de l’agent",
    failed_confirm: "La connexion à {{backend}} a échoué.\n\n{{error}}\n\nOuvrir les réglages maintenant ?",
  },
  sendbox: {
    placeholder: "Écrivez à l’agent…",
  },
  config: {
    reasoning_effort: "Niveau de réflexion",
    default: "Par défaut",
  },
} as const
