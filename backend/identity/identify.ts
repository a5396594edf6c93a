import { Refusal } from "#backend/http/refusal.ts"
import type { Services } from "#backend/services.ts"
import { LOCAL_OWNER, type User } from "./user.ts"

/** How long a checked token is believed before the identity service is asked again. */
const BELIEVED_MS = 60_000

type Surroundings = Pick<Services, "environment" | "fetch" | "now">

export type Identify = (headers: Headers) => Promise<User>

/** Whether calls carry a token. Without the identity service, the person at the machine owns everything. */
export function hasIdentityService(environment: NodeJS.ProcessEnv): boolean {
  return !!(environment.NEXT_PUBLIC_SUPABASE_URL && environment.NEXT_PUBLIC_SUPABASE_ANON_KEY)
}

export function createIdentify(surroundings: Surroundings): Identify {
  if (!hasIdentityService(surroundings.environment)) return async () => LOCAL_OWNER
  const checked = new Map<string, { until: number; user: Promise<User> }>()

  return (headers) => {
    const token = /^Bearer (\S+)$/i.exec(headers.get("authorization") ?? "")?.[1]
    if (!token) return Promise.reject(new Refusal(401))
    const now = surroundings.now().getTime()
    for (const [other, { until }] of checked) if (until <= now) checked.delete(other)
    const known = checked.get(token)
    if (known) return known.user
    const user = askIdentityService(surroundings, token)
    checked.set(token, { until: Math.min(now + BELIEVED_MS, expiryOf(token)), user })
    user.catch(() => checked.delete(token))
    return user
  }
}

async function askIdentityService({ environment, fetch }: Surroundings, token: string): Promise<User> {
  const answer = await fetch(`${environment.NEXT_PUBLIC_SUPABASE_URL}/auth/v1/user`, {
    headers: { apikey: environment.NEXT_PUBLIC_SUPABASE_ANON_KEY!, authorization: `Bearer ${token}` },
    redirect: "error",
    signal: AbortSignal.timeout(10_000),
  }).catch(() => null)
  // A service out of reach says nothing against the session: signing in again would not help.
  if (!answer || answer.status >= 500 || answer.status === 429) throw new Refusal(503)
  if (!answer.ok) throw new Refusal(401)
  return toUser(await answer.json())
}

interface IdentityRecord {
  id: string
  email?: string
  app_metadata?: { tenant_id?: string; role?: string }
  user_metadata?: { name?: string }
}

function toUser({ id, email = "", app_metadata, user_metadata }: IdentityRecord): User {
  const tenant = app_metadata?.tenant_id
  if (!tenant) throw new Refusal(403, "Votre compte n’est encore rattaché à aucun cabinet.", "SANS_CABINET")
  const isAdministrator = ["admin", "superadmin"].includes(app_metadata.role ?? "")
  return { id, tenant, email, name: user_metadata?.name ?? "", isAdministrator }
}

/** The token's own end, in milliseconds; a token that does not tell is asked about each time. */
function expiryOf(token: string): number {
  try {
    const { exp } = JSON.parse(Buffer.from(token.split(".")[1]!, "base64url").toString())
    return Number(exp) * 1000 || 0
  } catch {
    return 0
  }
}
