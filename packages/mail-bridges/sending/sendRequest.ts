/*
 * Checks an untyped body and turns it into a send request, or throws a refusal that carries the
 * reason. The checks run in a fixed order, so a body with several faults reports the first one
 * only. Short text fields are cleaned of what could break a header, while the mail's text passes
 * unchanged. Failures, from here or from the provider, are finally turned into a status and a body
 * for the answer.
 */
import { ProviderError } from "../provider.ts"
import { UNKNOWN_TYPE } from "../reading/mailFields.ts"

const MODES = ["NOUVEAU", "REPONSE", "REPONSE_TOUS", "TRANSFERT"] as const
export type SendMode = (typeof MODES)[number]

export interface BridgeSendRequest {
  readonly mode: SendMode
  /** The message answered or forwarded. */
  readonly origine?: string
  readonly filExterne?: string
  readonly a: readonly string[]
  readonly cc: readonly string[]
  readonly objet: string
  readonly corps: string
  readonly pieces: readonly SentPiece[]
  /** Names this one attempt for ever: by it the attempt is found again when an answer was lost. */
  readonly tentative: string
}

export interface SentPiece {
  readonly nom: string
  readonly mime: string
  readonly base64: string
}

/** The request itself is wrong: nothing was asked of the provider. */
export class EnvoiRefuse extends Error {
  override readonly name = "EnvoiRefuse"
}

/**
 * 8 to 64 characters, lower case, digits and hyphens, with no hyphen at the start.
 */
const TENTATIVE = /^[a-z0-9][a-z0-9-]{7,63}$/
const RECIPIENTS_MAX = 100
const ADDRESS_CHARS = 320
const SUBJECT_CHARS = 500
const FILE_NAME_CHARS = 200

type Fields = Readonly<Record<string, unknown>>

export function lireEnvoi(body: Fields): BridgeSendRequest {
  const mode = MODES.find((known) => known === body["mode"])
  if (!mode) throw new EnvoiRefuse("mode d’envoi inconnu")

  const a = readAddresses(body["a"])
  const cc = readAddresses(body["cc"])
  const recipients = [...a, ...cc]
  // Validity comes before the count, and the limit applies to `a` and `cc` together.
  if (!recipients.every(adresseValide)) throw new EnvoiRefuse("adresse de destinataire invalide")
  if (recipients.length > RECIPIENTS_MAX) throw new EnvoiRefuse("trop de destinataires")
  const isReply = mode === "REPONSE" || mode === "REPONSE_TOUS"
  // Replies may leave `a` empty; a new mail or a forward can't, even when `cc` is filled.
  if (!isReply && a.length === 0) throw new EnvoiRefuse("au moins un destinataire")

  const origine = readIdentifier(body["origine"])
  if (!origine && mode !== "NOUVEAU") throw new EnvoiRefuse("le message d’origine est requis")
  const tentative = readText(body["tentative"])
  if (!TENTATIVE.test(tentative)) throw new EnvoiRefuse("identifiant de tentative invalide")

  const filExterne = readIdentifier(body["filExterne"])
  // An absent identifier leaves its key out altogether instead of setting it to undefined. The
  // subject is trimmed before it is cut, so leading blanks don't use up its 500 characters.
  return {
    mode,
    ...(origine && { origine }),
    ...(filExterne && { filExterne }),
    a,
    cc,
    objet: readText(body["objet"])
      .replace(/[\r\n]+/g, " ")
      .trim()
      .slice(0, SUBJECT_CHARS),
    corps: readText(body["corps"]),
    pieces: readList(body["pieces"]).map(readPiece),
    tentative,
  }
}

/**
 * Null and undefined become an empty text; other values are converted, so 12 gives "12".
 */
const readText = (value: unknown) => String(value ?? "")
const readList = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
/**
 * Unlike `readText`, this converts nothing: a number counts as absent, and so does an empty text.
 */
const readIdentifier = (value: unknown) => (typeof value === "string" && value ? value : undefined)
const readAddresses = (value: unknown) =>
  readList(value)
    .map((address) => readText(address).trim())
    .filter(Boolean)

/**
 * A line break would let an address add a header of its own, so it is refused, not cleaned away.
 */
function adresseValide(address: string): boolean {
  return address.length <= ADDRESS_CHARS && !/[\r\n]/.test(address) && address.includes("@")
}

function readPiece(value: unknown): SentPiece {
  // `Object(null)` gives an empty object, so a null entry ends as a malformed attachment and not
  // as a TypeError.
  const piece: Fields = Object(value)
  const nom = readText(piece["nom"])
    .replace(/[\r\n"]/g, " ")
    .trim()
    .slice(0, FILE_NAME_CHARS)
  const mime = readText(piece["mime"])
    .replace(/[\r\n;"]/g, "")
    .trim()
  const base64 = readText(piece["base64"])
  // The name is tested after cleaning: one made only of quotes and line breaks is empty by now.
  // Empty content is allowed.
  if (!nom || !isBase64(base64)) throw new EnvoiRefuse("pièce jointe mal formée")
  return { nom, mime: mime || UNKNOWN_TYPE, base64 }
}

/** No content has one character over a multiple of four: such a text lost its end on the way. */
function isBase64(text: string): boolean {
  // Padding is optional. `YWJjY` has 5 characters, one over 4, and is refused; `YQ` leaves 2 and
  // passes.
  return /^[A-Za-z0-9+/]*={0,2}$/.test(text) && text.replace(/=+$/, "").length % 4 !== 1
}

/** A 502 never tells whether the provider acted: the caller finds out by checking the attempt. */
export function reponseErreurEnvoi(failure: unknown) {
  if (failure instanceof EnvoiRefuse) {
    return { statut: 400, corps: { error: failure.message, code: "ENVOI_REFUSE" } }
  }
  const error = failure instanceof Error && failure.message ? failure.message : "Erreur du fournisseur"
  // When the failure has another type this is `false`, and spreading `false` adds no key.
  const refused = failure instanceof ProviderError && { statutFournisseur: failure.status }
  return { statut: 502, corps: { error, code: "FOURNISSEUR", ...refused } }
}
