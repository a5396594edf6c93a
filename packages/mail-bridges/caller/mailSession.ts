import type { MailEnvironment } from "../provider.ts"
import { timedRequest } from "../timedRequest.ts"
import { tokenPayload } from "../tokenPayload.ts"
import type { MailOwner } from "./mailCaller.ts"

/** Where the identity service is. Asked at each validation, while a page waits: it must answer at once. */
export interface IdentityEnvironment {
  readonly NEXT_PUBLIC_SUPABASE_URL?: string
  readonly NEXT_PUBLIC_SUPABASE_ANON_KEY?: string
}

/** Tells for whom the bridges act, from the one proof that a page can give: its session's access token. */
export interface MailSession {
  /** Null when the interface is signed out. Fails when the token is refused. */
  set(token: unknown): Promise<void>
  clear(): void
}

const LONGEST_TOKEN = 16_384
const IDENTITY_LIMIT = 10_000
const LONGEST_TIMER = 2_147_483_647
/** Pages hand their token over before every call: after a failure, the service is not asked more often than this. */
const RETRY_DELAY = 5_000

interface Validation {
  readonly token: string
  readonly outcome: Promise<void>
}

export function createMailSession(
  readIdentity: () => IdentityEnvironment,
  setMailOwner: (owner: MailOwner | null) => void,
  environment: Pick<MailEnvironment, "fetch" | "clock">,
): MailSession {
  const { clock } = environment
  let validated: { token: string; expiry: number } | null = null
  let validation: Validation | null = null
  let failure: { token: string; error: unknown; retryAt: number } | null = null
  /** Ends what the current token began: its request to the identity service, then its expiry timer. */
  let abandon = () => {}

  function clear(): void {
    abandon()
    abandon = () => {}
    validated = null
    validation = null
    failure = null
    setMailOwner(null)
  }

  async function set(token: unknown): Promise<void> {
    if (typeof token === "string" && token.length <= LONGEST_TOKEN) return validate(token)
    clear()
    if (token != null) throw new Error("Session Orvel invalide.")
  }

  function validate(token: string): Promise<void> {
    if (validated?.token === token && validated.expiry > clock.now()) return Promise.resolve()
    if (failure?.token === token) {
      // Nothing changed since the failure: the page is answered at once, and the new attempt runs behind it.
      const { error, retryAt } = failure
      if (!validation && retryAt <= clock.now()) start(token).catch(() => {})
      return Promise.reject(error)
    }
    if (validation?.token === token) return validation.outcome
    // The owner goes before the token is verified: no mail request runs under the former session meanwhile.
    clear()
    return start(token)
  }

  function start(token: string): Promise<void> {
    const overtaken = new AbortController()
    abandon = () => overtaken.abort()
    const outcome = confirm(token, overtaken.signal).then(
      ({ owner, expiry }) => {
        if (overtaken.signal.aborted) throw new Error("Session Orvel remplacée.")
        validation = null
        failure = null
        validated = { token, expiry }
        setMailOwner(owner)
        abandon = clock.after(Math.min(expiry - clock.now(), LONGEST_TIMER), clear)
      },
      (error: unknown) => {
        if (overtaken.signal.aborted) throw new Error("Session Orvel remplacée.")
        validation = null
        failure = { token, error, retryAt: clock.now() + RETRY_DELAY }
        throw error
      },
    )
    validation = { token, outcome }
    return outcome
  }

  async function confirm(token: string, signal: AbortSignal): Promise<{ owner: MailOwner; expiry: number }> {
    const { NEXT_PUBLIC_SUPABASE_URL: address = "", NEXT_PUBLIC_SUPABASE_ANON_KEY: key = "" } = readIdentity()
    const identityService = new URL("/auth/v1/user", address)
    if (identityService.protocol !== "https:") throw new Error("Identité Orvel non configurée.")
    const answer = await timedRequest(environment, identityService, {
      limit: IDENTITY_LIMIT,
      signal,
      redirect: "error",
      headers: { Authorization: `Bearer ${token}`, apikey: key },
    })
    if (!answer.ok) throw new Error("Reconnectez-vous à Orvel pour accéder à Gmail.")
    const confirmed = ownerOfToken(token, JSON.parse(answer.text), clock.now())
    if (!confirmed) throw new Error("Session Orvel sans cabinet ou expirée.")
    return confirmed
  }

  return { set, clear }
}

interface IdentityUser {
  readonly id?: unknown
  readonly app_metadata?: { readonly tenant_id?: unknown }
  readonly email?: string
  readonly email_confirmed_at?: string
}

/** The owner that the token proves, or null when the user, the firm or the expiry does not hold. */
function ownerOfToken(
  token: string,
  user: IdentityUser | null,
  now: number,
): { owner: MailOwner; expiry: number } | null {
  const { sub, exp } = tokenPayload(token)
  const userId = user?.id
  const tenantId = user?.app_metadata?.tenant_id
  if (typeof userId !== "string" || !userId || userId !== sub) return null
  if (typeof tenantId !== "string" || !tenantId) return null
  if (typeof exp !== "number" || !(exp * 1000 > now)) return null
  const verifiedEmail = user?.email_confirmed_at ? user.email : undefined
  return { owner: { userId, tenantId, ...(verifiedEmail && { verifiedEmail }) }, expiry: exp * 1000 }
}
