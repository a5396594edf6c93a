/**
 * Chooses the French sentence shown for a failed turn by testing the raw message against patterns
 * in a fixed order: session, time-out, service, and otherwise the message itself.
 */
const TIMED_OUT = "La réponse a mis trop de temps à arriver. Réessayez dans un instant."
const SESSION_EXPIRED =
  "Votre session a expiré. Reconnectez-vous, puis relancez la demande — les fichiers déjà produits sont conservés."
const UNAVAILABLE =
  "Le service d'analyse est momentanément indisponible. Réessayez dans quelques instants — si le problème persiste, contactez le support."

const SESSION = /\bAUTH_ERROR\b|JWT invalide|JWT de session absent/i
const TIME_OUT = /timeout|timed ?out|délai|expir/i
const SERVICE = [
  /HTTP_ERROR|anthropic|voyage|network ?error|claude code returned|credit balance/i,
  /\bHTTP[ _]?[45]\d\d\b/i,
  /\bstatus[\s:]*[45]\d\d\b/i,
  /\b(?:econnrefused|enotfound|fetch failed|failed to fetch|load failed)\b/i,
]

/** What the user reads of a turn that failed. */
export function streamErrorText(message: string | undefined, errorType?: string): string {
  const text = (message ?? "").trim()
  // Before the time-out: the service says of a session too that it « expired ».
  if (SESSION.test(text)) return SESSION_EXPIRED
  if (errorType === "timeout" || TIME_OUT.test(text)) {
    // Without its prefix, a time-out message of more than 40 characters is taken as a full
    // sentence and kept: « le modèle a mis plus de dix minutes : délai dépassé » has 51. A bare «
    // timed out » has 9 and gives way to the standard text.
    const sentence = text.replace(/^HTTP_ERROR \d+:\s*/i, "")
    return sentence.length > 40 ? sentence : TIMED_OUT
  }
  return text === "" || SERVICE.some((pattern) => pattern.test(text)) ? UNAVAILABLE : text
}
