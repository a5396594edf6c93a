import { createHash, timingSafeEqual } from "node:crypto"

/** Who may call. Where calls carry no token, this alone stands between the records and any web page. */
export interface CallerRules {
  /** Exact origins of our pages. */
  origins: ReadonlySet<string>
  /** Known to the desktop process and to this service only. */
  shellSecret: string | undefined
  /** Where no call carries a token: the port of this service, the only one whose loopback names are answered. */
  openOnPort: number | undefined
}

/** An opaque origin is any sandboxed frame of any site: only a token can vouch for it. */
export function allowedOrigins(list: string, everyCallCarriesToken: boolean): Set<string> {
  const origins = new Set(list.split(",").map((origin) => origin.trim()))
  if (!everyCallCarriesToken) origins.delete("null")
  return origins
}

export function isAdmitted(headers: Headers, { origins, shellSecret, openOnPort }: CallerRules): boolean {
  const origin = headers.get("origin")
  if (origin !== null && !origins.has(origin)) return false
  if (openOnPort === undefined) return true
  if (!isOurHost(headers.get("host"), openOnPort)) return false
  if (origin !== null) return true
  return (
    headers.get("sec-fetch-site") === "same-origin" || isSecret(headers.get("x-orvel-shell"), shellSecret)
  )
}

/** Another name that leads here is a foreign page's, made to pass for ours. */
function isOurHost(host: string | null, port: number): boolean {
  return host !== null && ["localhost", "127.0.0.1", "[::1]"].some((name) => host === `${name}:${port}`)
}

/** Compares in constant time what a caller gave with a secret of this run. */
export function isSecret(given: string | null, secret: string | undefined): boolean {
  if (!given || !secret) return false
  const digest = (text: string) => createHash("sha256").update(text).digest()
  return timingSafeEqual(digest(given), digest(secret))
}
