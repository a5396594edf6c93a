import { request } from "node:http"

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
  if (protocol !== "http:") {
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

export interface BackendAnswer {
  status: number
  isSuccess: boolean
  body: AsyncIterable<Buffer>
}

export function callBackend(
  { address, shellSecret }: LocalBackend,
  { path, jeton, patience, body }: BackendRequest,
): Promise<BackendAnswer> {
  const url = baseValidee(address()) + path
  const headers: Record<string, string> = { "x-orvel-shell": shellSecret }
  if (typeof jeton === "string" && jeton !== "") headers.authorization = `Bearer ${jeton}`
  if (body) headers["content-type"] = "application/json"
  const method = body ? "POST" : "GET"

  return new Promise((resolve, reject) => {
    request(url, { method, headers, agent: false, signal: AbortSignal.timeout(patience) }, (response) => {
      const status = response.statusCode ?? 0
      const isSuccess = status >= 200 && status < 300
      // Nothing is read of a refusal.
      if (!isSuccess) response.resume()
      // Followed, it would carry the token to a place that nobody checked.
      if (status >= 300 && status < 400) reject(new Error("redirection refusée"))
      else resolve({ status, isSuccess, body: response })
    })
      .on("error", reject)
      .end(body && JSON.stringify(body))
  })
}
