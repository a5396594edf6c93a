/*
 * Signs people in against an identity service and keeps the tokens in memory, under random session
 * names. `signIn` stores a session, `open` turns its name back into a token and a user, and
 * `signOut` drops it. A token near its end is renewed inside `open`, so callers never deal with
 * renewal themselves. Since the map lives in this process, a restart ends every session.
 */
import { randomBytes } from "node:crypto"
import { type IdentityRecord, type RemoteUser, toRemoteUser } from "#common/identity/remoteUser.ts"
import { Refusal, type RefusalStatus } from "#backend/http/refusal.ts"
import type { Services } from "#backend/services.ts"

interface Tokens {
  access_token: string
  refresh_token: string
  expires_in: number
  user: IdentityRecord
}

interface Session {
  tokens: Tokens
  /**
   * In milliseconds since 1970, on the clock given by `now`.
   */
  renewAt: number
  /**
   * Present only while a renewal is under way; those who open the session meanwhile wait for it.
   */
  renewal?: Promise<Tokens | null>
}

export interface HostSessions {
  /** Answers the name of the new session. */
  signIn(email: string, password: string): Promise<{ session: string; user: RemoteUser }>
  signOut(session: string): Promise<void>
  /** Null once the session has ended. */
  open(session: string | undefined): Promise<{ token: string; user: RemoteUser } | null>
  register(email: string, password: string): Promise<RemoteUser>
  resendVerification(email: string): Promise<void>
}

const RENEWED_BEFORE_END_MS = 60_000

/**
 * The sessions of those who work in a browser. The tokens of the identity service stay here: a page has the name of its
 * session alone, in a cookie that no script can read.
 */
export function createHostSessions(
  surroundings: Pick<Services, "environment" | "fetch" | "now">,
): HostSessions {
  const { environment, fetch, now } = surroundings
  const sessions = new Map<string, Session>()

  async function ask<Answer>(path: string, body: object, token?: string): Promise<Answer> {
    const key = environment.NEXT_PUBLIC_SUPABASE_ANON_KEY!
    const answer = await fetch(`${environment.NEXT_PUBLIC_SUPABASE_URL}/auth/v1/${path}`, {
      method: "POST",
      headers: {
        apikey: key,
        authorization: `Bearer ${token ?? key}`,
        "content-type": "application/json",
      },
      body: JSON.stringify(body),
      redirect: "error",
      signal: AbortSignal.timeout(10_000),
    }).catch(() => null)
    // No connection, a redirect and ten seconds of silence all end up here as null, and count like
    // a failure of the service itself.
    if (!answer || answer.status >= 500) throw new Refusal(503)
    // A body that isn't JSON becomes an empty object, so that the status below still decides.
    const record = (await answer.json().catch(() => ({}))) as Answer & { msg?: string }
    if (!answer.ok) throw new Refusal(refusalStatus(answer.status), record.msg)
    return record
  }

  function sessionOf(tokens: Tokens): Session {
    // A token that lasts 3,600 seconds is thus renewed from 3,540 seconds on, and doesn't run out
    // while a request is using it.
    return { tokens, renewAt: now().getTime() + tokens.expires_in * 1_000 - RENEWED_BEFORE_END_MS }
  }

  async function renew(name: string, { tokens }: Session): Promise<Tokens | null> {
    try {
      const renewed = await ask<Tokens>("token?grant_type=refresh_token", {
        refresh_token: tokens.refresh_token,
      })
      // Someone may have signed out during the renewal; storing the tokens regardless would bring
      // the session back.
      if (sessions.has(name)) sessions.set(name, sessionOf(renewed))
      return renewed
    } catch (error) {
      // A service out of reach says nothing against the session.
      if (error instanceof Refusal && error.status === 503) throw error
      sessions.delete(name)
      return null
    }
  }

  return {
    async signIn(email, password) {
      const tokens = await ask<Tokens>("token?grant_type=password", { email, password })
      const session = randomBytes(32).toString("base64url")
      sessions.set(session, sessionOf(tokens))
      return { session, user: toRemoteUser(tokens.user) }
    },

    async signOut(name) {
      const session = sessions.get(name)
      sessions.delete(name)
      // The session is already gone from the map, so signing out holds here even when the identity
      // service can't be told.
      if (session) await ask("logout?scope=local", {}, session.tokens.access_token).catch(() => {})
    },

    async open(name = "") {
      const session = sessions.get(name)
      if (!session) return null
      const isFresh = now().getTime() < session.renewAt
      // Requests that arrive together share one renewal, and the refresh token is sent once.
      // Clearing it at the end lets the next request try again after a 503.
      session.renewal ??= isFresh ? undefined : renew(name, session).finally(() => delete session.renewal)
      const tokens = await (session.renewal ?? session.tokens)
      return tokens && { token: tokens.access_token, user: toRemoteUser(tokens.user) }
    },

    async register(email, password) {
      const answer = await ask<IdentityRecord & Partial<Tokens>>("signup", { email, password })
      // The answer is either the user itself or tokens with the user inside.
      return toRemoteUser(answer.user ?? answer)
    },

    resendVerification: (email) => ask("resend", { type: "signup", email }),
  }
}

/** Wrong credentials come as a bad request. */
function refusalStatus(status: number): RefusalStatus {
  // Too many attempts stay 429 and 422 becomes a conflict; the rest, such as 400, reads as not
  // signed in.
  if (status === 429) return 429
  return status === 422 ? 409 : 401
}
