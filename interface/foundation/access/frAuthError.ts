/**
 * Turns an error of the identity service into a French text by trying patterns in order on the
 * lower-cased message. The first match wins, so a message that speaks of both an invalid token and
 * its expiry gets the text for "expired". Patterns have to be written in lower case to match at
 * all.
 */
const TEXTS: [pattern: RegExp, text: string][] = [
  [/invalid login credentials/, "Email ou mot de passe incorrect."],
  [/expired/, "Ce code a expiré ou a déjà servi. Demandez-en un nouveau."],
  [
    /token has invalid claims|invalid token/,
    "Code non reconnu. Vérifiez la saisie, ou collez le lien reçu par email.",
  ],
  [/should be different from the old password/, "Le nouveau mot de passe doit être différent de l’ancien."],
  [
    /rate limit|you can only request this after/,
    "Trop de demandes d’affilée. Patientez une minute avant de réessayer.",
  ],
  [/email not confirmed/, "Cette adresse n’a jamais été confirmée. Vérifiez le message d’inscription."],
  [/failed to fetch|networkerror/, "Service d’authentification injoignable. Vérifiez votre connexion."],
]

/** The identity service answers in English; a message without a French text is shown as it came. */
export function frAuthError(message: string, status?: number): string {
  // Comes before the table: a 503 gets this text whatever its message says.
  if (status !== undefined && status >= 500)
    return "Le service de connexion Orvel rencontre une erreur. Réessayez dans un instant."
  const lowered = message.toLowerCase()
  return TEXTS.find(([pattern]) => pattern.test(lowered))?.[1] ?? message
}
