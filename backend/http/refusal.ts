/** One field that a request got wrong. */
export interface RefusedField {
  path: PropertyKey[]
  message: string
}

const STATUSES = {
  401: ["UNAUTHORIZED", "Votre session a expiré. Reconnectez-vous pour continuer."],
  403: ["INTERDIT", "Vous n’avez pas le droit de faire ce geste."],
  404: ["INTROUVABLE", "Cet élément est introuvable : il a peut-être été supprimé ou déplacé."],
  409: ["CONFLIT", "Cet élément a changé entre-temps : rechargez l’écran, puis recommencez."],
  413: ["TROP_VOLUMINEUX", "Le fichier est trop lourd pour être envoyé."],
  422: ["DEMANDE_INVALIDE", "La demande n’a pas pu être prise en compte : vérifiez ce qui est saisi."],
  429: ["TROP_DE_DEMANDES", "Trop de demandes à la suite : réessayez dans un instant."],
  500: [
    "ERREUR_SERVICE",
    "Le service de Orvel a rencontré un problème. Rien n’a été perdu : réessayez dans un instant.",
  ],
  503: [
    "SERVICE_INDISPONIBLE",
    "Un service dont Orvel a besoin ne répond pas. Rien n’a été perdu : réessayez dans un instant.",
  ],
} as const

export type RefusalStatus = keyof typeof STATUSES

/**
 * Thrown to refuse a call: nothing of it is kept. The sentence is shown to the user as it stands; without one, the
 * status has its own.
 */
export class Refusal extends Error {
  readonly status: RefusalStatus
  readonly code: string
  readonly details: RefusedField[] | undefined

  constructor(status: RefusalStatus, sentence?: string, code?: string, details?: RefusedField[]) {
    const [usualCode, usualSentence] = STATUSES[status]
    super(sentence ?? usualSentence)
    this.name = "Refusal"
    this.status = status
    this.code = code ?? usualCode
    this.details = details
  }

  toResponse(): Response {
    const { message, code, details, status } = this
    return Response.json({ error: message, message, code, details }, { status })
  }
}

/** What the page is told of an error: its sentence when it is a refusal, never the inside of a fault. */
export function explain(error: unknown): Response {
  if (error instanceof Refusal) return error.toResponse()
  console.error("[service]", error)
  return new Refusal(500, isDiskFull(error) ? DISK_FULL : undefined).toResponse()
}

const DISK_FULL =
  "Le disque de cet ordinateur est plein : rien n’a été enregistré. Libérez de la place, puis recommencez."

/** As the database says it, then as the system does. */
function isDiskFull(error: unknown): boolean {
  const { errcode, code } = Object(error) as { errcode?: number; code?: string }
  return errcode === 13 || code === "ENOSPC" || code === "EDQUOT"
}
