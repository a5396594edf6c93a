/**
 * Turns refused answers and thrown errors into French sentences for the screen. `jsonOrThrow`
 * builds an `ErreurHttp` that keeps the status, the server's code and its sentence, and
 * `classifyError` later reads these to choose a cause, a text and a next step. In both places the
 * server's sentence wins only when it is neither blank nor a bare code. Otherwise the error's
 * message depends on the status, while the classification uses a text that depends on the cause.
 */
export const SESSION_TEXT = "Votre session a expiré. Reconnectez-vous pour continuer."
export const NETWORK_TEXT =
  "Orvel n’arrive pas à joindre le serveur. Vérifiez votre connexion internet, puis réessayez."

const STATUS_MESSAGES: Record<number, string> = {
  400: "La demande n’a pas pu être prise en compte : vérifiez ce qui est saisi.",
  401: SESSION_TEXT,
  403: "Vous n’avez pas le droit de faire ce geste.",
  404: "Cet élément est introuvable : il a peut-être été supprimé ou déplacé.",
  409: "Cet élément a changé entre-temps : rechargez l’écran, puis recommencez.",
  413: "Le fichier est trop lourd pour être envoyé.",
  422: "La demande n’a pas pu être prise en compte : vérifiez ce qui est saisi.",
  429: "Trop de demandes à la suite : réessayez dans un instant.",
}

export function statusMessage(status: number): string {
  // Tested before the table, so 500 and 503 share one sentence. A status below 500 that the table
  // lacks, such as 418, gets the last one.
  if (status >= 500)
    return "Le service de Orvel a rencontré un problème. Rien n’a été perdu : réessayez dans un instant."
  return STATUS_MESSAGES[status] ?? "La demande n’a pas abouti. Réessayez dans un instant."
}

/** A machine code such as `LECTURE_SEULE`: never shown to the user. */
export function isBareCode(text: string): boolean {
  // The whole trimmed text must match: "CR_MODIFIE" does, "Le lot est vide." does not. A single
  // word in capitals counts as a code too.
  return /^[A-Z][A-Z0-9_]*$/.test(text.trim())
}

function isReadable(text: string | undefined): text is string {
  return text !== undefined && text.trim() !== "" && !isBareCode(text)
}

/** The server's own sentence when it wrote one, else ours for the status. */
export function statusText(status: number, serverMessage?: string): string {
  return isReadable(serverMessage) ? serverMessage : statusMessage(status)
}

/** An answer of the local backend that is not OK. */
export class ErreurHttp extends Error {
  override readonly name = "ErreurHttp"
  readonly statut: number
  readonly codeServeur?: string
  readonly messageServeur?: string

  constructor(statut: number, body?: unknown) {
    // A body that is undefined, null or a plain string becomes an empty object, since
    // destructuring undefined or null would throw here and hide the status.
    const { error, code } = (typeof body === "object" && body !== null ? body : {}) as Record<string, unknown>
    const messageServeur = typeof error === "string" ? error : undefined
    super(statusText(statut, messageServeur))
    this.statut = statut
    this.messageServeur = messageServeur
    this.codeServeur = typeof code === "string" ? code : undefined
  }
}

/** The JSON body of an OK answer; any other answer throws `ErreurHttp`. */
export async function jsonOrThrow<Body = unknown>(response: Response): Promise<Body> {
  if (response.ok) return (await response.json()) as Body
  // A body that is not JSON, such as an HTML error page, becomes undefined, so the caller still
  // gets an `ErreurHttp` with the status rather than a parsing error.
  throw new ErreurHttp(response.status, await response.json().catch(() => undefined))
}

export function isNetworkFailure(error: unknown): boolean {
  if (!(error instanceof Error)) return false
  // The name alone is enough, because `fetch` rejects with a TypeError when the network fails. The
  // messages catch the wordings of different browsers and of Node.
  return (
    error.name === "TypeError" ||
    /failed to fetch|networkerror|load failed|econnrefused|fetch failed/i.test(error.message)
  )
}

export interface ErrorClassification {
  cause: "session" | "reseau" | "service"
  /** The sentence to show. */
  texte: string
  /** What the screen offers next. */
  geste: "reconnecter" | "reessayer"
}

/** `action` completes « Impossible de … » : a verb in the infinitive and its object. */
export function classifyError(error: unknown, action: string): ErrorClassification {
  // Recognised by its code and not by its class, which spares this module an import of the class.
  if (error instanceof Error && "code" in error && error.code === "SESSION_EXPIRED")
    return { cause: "session", texte: SESSION_TEXT, geste: "reconnecter" }

  const answer = error instanceof ErreurHttp ? error : undefined
  const serverSentence = isReadable(answer?.messageServeur) ? answer.messageServeur : undefined
  // The code matters as well as the status: a 403 carrying `UNAUTHORIZED` asks for a new sign-in,
  // while a 403 with another code ends as a service failure.
  if (answer && (answer.statut === 401 || answer.codeServeur === "UNAUTHORIZED"))
    return { cause: "session", texte: serverSentence ?? SESSION_TEXT, geste: "reconnecter" }

  if (isNetworkFailure(error)) return { cause: "reseau", texte: NETWORK_TEXT, geste: "reessayer" }

  const generic = `Impossible de ${action} pour le moment. Rien n’a été perdu. Réessayez dans un instant ; si cela persiste, contactez le support.`
  return { cause: "service", texte: serverSentence ?? generic, geste: "reessayer" }
}

export function errorText(error: unknown, action: string): string {
  return classifyError(error, action).texte
}
