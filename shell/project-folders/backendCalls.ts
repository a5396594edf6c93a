const HOTES_LOCAUX = new Set(["127.0.0.1", "localhost", "::1", "[::1]"])

export interface LocalBackend {
  /** Read at each call: the backend may change port. */
  address(): string
  shellSecret: string
}

/** The origin of an address that leads to this computer and nowhere else: what goes there carries the user's token. */
export function baseValidee(base: string): string {
  if (!URL.canParse(base)) throw new Error("Adresse du service local invalide")
  const { protocol, hostname, origin } = new URL(base)
  if (protocol !== "http:" && protocol !== "https:") {
    throw new Error("Adresse du service local invalide : protocole non autorisé")
  }
  if (!HOTES_LOCAUX.has(hostname)) {
    throw new Error("Adresse du service local invalide : seule la boucle locale est autorisée")
  }
  return origin
}

export interface BackendRequest {
  path: string
  /** The user's access token, which the page hands over. */
  jeton: unknown
  patience: number
  /** Sent as JSON, by POST. */
  body?: object
}

export function callBackend(
  backend: LocalBackend,
  { path, jeton, patience, body }: BackendRequest,
): Promise<Response> {
  const headers = new Headers({ "x-orvel-shell": backend.shellSecret })
  if (typeof jeton === "string" && jeton !== "") headers.set("authorization", `Bearer ${jeton}`)
  if (body) headers.set("content-type", "application/json")
  return fetch(baseValidee(backend.address()) + path, {
    method: body ? "POST" : "GET",
    headers,
    body: body && JSON.stringify(body),
    // It would carry the token to a place that nobody checked.
    redirect: "error",
    signal: AbortSignal.timeout(patience),
  })
}
