import { createHash, randomBytes, randomUUID } from "node:crypto"

/** One visit of the user to a provider's consent page. The code that comes back serves once, with this verifier. */
export interface AuthorizationFlow {
  readonly state: string
  readonly codeVerifier: string
  readonly redirectUri: string
  readonly clientId: string
  readonly createdAt: number
}

/** The client identity under which the consent is asked, and where. */
export interface ConsentPage {
  readonly address: string
  readonly clientId: string
  readonly redirectUri: string
  readonly options: Readonly<Record<string, string>>
  readonly scopes: readonly string[]
}

export const PKCE_STATE_TTL_MS = 600_000

export function startFlow({ clientId, redirectUri }: ConsentPage, now: number): AuthorizationFlow {
  const codeVerifier = randomBytes(32).toString("base64url")
  return { state: randomUUID(), codeVerifier, redirectUri, clientId, createdAt: now }
}

export function consentAddress(page: ConsentPage, flow: AuthorizationFlow): string {
  const query = new URLSearchParams({
    client_id: page.clientId,
    response_type: "code",
    redirect_uri: page.redirectUri,
    ...page.options,
    scope: page.scopes.join(" "),
    prompt: "consent",
    code_challenge: createHash("sha256").update(flow.codeVerifier).digest("base64url"),
    code_challenge_method: "S256",
    state: flow.state,
  })
  return `${page.address}?${query}`
}
