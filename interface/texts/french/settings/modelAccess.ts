/** How the assistant signs in to the model services. */
export const modelAccess = {
  authMethod: "Mode de connexion",
  geminiApiKey: "Clé API Gemini",
  vertexApiKey: "Clé API Vertex AI",
  personalAuth: "Compte personnel",
  googleLogin: "Se connecter avec Google",
  googleLoginSuccess: "Compte Google connecté",
  googleLoginFailed: "La connexion à Google a échoué",
  googleLogout: "Se déconnecter",
  openai: "OpenAI",
  proxyConfig: "Proxy",
  yoloMode: "Tout autoriser",
  claudeYoloMode: "Tout autoriser avec Claude",
  claudeYoloModeDesc:
    "Claude agit sans demander votre accord. À réserver aux dossiers dont vous avez une copie.",
  customCss: "CSS personnalisé",
  customCssDesc: "Vos règles s’ajoutent au thème de l’application.",
} as const
