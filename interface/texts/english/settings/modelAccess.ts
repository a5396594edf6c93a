/**
 * English wording for reaching the models: API keys, Google sign-in and the proxy. It also covers
 * the modes that allow everything, with a caution for Claude's, and the custom CSS setting.
 */
export const modelAccess = {
  authMethod: "Sign-in method",
  geminiApiKey: "Gemini API key",
  vertexApiKey: "Vertex AI API key",
  personalAuth: "Personal account",
  googleLogin: "Sign in with Google",
  googleLoginSuccess: "Google account connected",
  googleLoginFailed: "Signing in with Google failed",
  googleLogout: "Logout",
  openai: "OpenAI",
  proxyConfig: "Proxy",
  yoloMode: "Allow everything",
  claudeYoloMode: "Allow everything with Claude",
  claudeYoloModeDesc:
    "Claude acts without asking for your consent. Keep it for folders that you have a copy of.",
  customCss: "Custom CSS",
  customCssDesc: "Your rules add to the application’s theme.",
}
