import type { GoTrueClient, Session } from "@supabase/auth-js"
import type { SafeStorage } from "../storage/safeStorage.ts"
import { createPatientRefresh, networkFailure } from "./patientRefresh.ts"

/** Holds "auth", so that clearing the authentication cache forgets the session too. */
const SESSION_KEY = "orvel-auth-session"
const REQUEST_LIMIT_MS = 20_000

export interface HostedClientOptions {
  identityUrl: string
  identityAnonymousToken: string
  storage: SafeStorage
  fetch: typeof fetch
  /** Resolves when it is worth trying the network again, or when the signal says to stop waiting. */
  networkBack(signal: AbortSignal): Promise<void>
}

/** The one client of the hosted identity service. */
export interface HostedClient {
  auth: GoTrueClient
  /** The session as it was last kept, without asking anyone. */
  storedSession(): Session | undefined
  /** The session, refreshed when it has to be; rejects as a failed fetch does when that needs a network. */
  session(): Promise<Session | null>
  refresh(): Promise<{ error: Error | null }>
  /** Ends this computer's session, with or without a network. */
  signOut(): Promise<void>
  /** Calls a remote procedure of the service as the signed-in user; rejects unless it answers. */
  callProcedure(name: string, signal: AbortSignal): Promise<unknown>
}

export async function createHostedClient(options: HostedClientOptions): Promise<HostedClient> {
  const { identityUrl, identityAnonymousToken, storage } = options
  const { AuthClient, isAuthRetryableFetchError } = await import("@supabase/auth-js")

  const storedSession = () => storage.getJson(SESSION_KEY) as Session | undefined
  const request: typeof fetch = async (input, init) => {
    const signals = [AbortSignal.timeout(REQUEST_LIMIT_MS), init?.signal].filter((signal) => signal != null)
    try {
      return await options.fetch(input, { ...init, signal: AbortSignal.any(signals) })
    } catch {
      throw networkFailure()
    }
  }
  const patient = createPatientRefresh({
    fetch: request,
    networkBack: options.networkBack,
    patienceMs: 6_000,
  })
  const headers = { apikey: identityAnonymousToken, Authorization: `Bearer ${identityAnonymousToken}` }
  const auth = new AuthClient({
    url: `${identityUrl}/auth/v1`,
    headers,
    fetch: patient.fetch,
    storageKey: SESSION_KEY,
    storage: {
      getItem: storage.get,
      setItem: (key, value) => void storage.set(key, value),
      removeItem: (key) => void storage.set(key, null),
    },
    persistSession: true,
    detectSessionInUrl: false,
    // Every call waits for the client's own start, which may wait for a refresh: a sign-out without network would hang.
    skipAutoInitialize: true,
  })
  await auth.startAutoRefresh()

  async function session(): Promise<Session | null> {
    try {
      const { data, error } = await patient.orOutage(auth.getSession())
      if (isAuthRetryableFetchError(error)) throw networkFailure()
      return data.session
    } catch (error) {
      // The refresh starts before the end: what is left of the session still serves.
      const stored = storedSession()
      if (stored && (stored.expires_at ?? 0) * 1000 > Date.now()) return stored
      throw error
    }
  }

  return {
    auth,
    storedSession,
    session,
    refresh: () => patient.orOutage(auth.refreshSession()),
    async signOut() {
      // The session goes first; telling the service is worth a moment, not a wait.
      const signedOut = patient.givingUp(() => auth.signOut({ scope: "local" }))
      await Promise.race([signedOut, new Promise((resolve) => setTimeout(resolve, 3_000))])
    },
    async callProcedure(name, signal) {
      const token = (await session())?.access_token
      const answer = await options.fetch(`${identityUrl}/rest/v1/rpc/${encodeURIComponent(name)}`, {
        method: "POST",
        headers: { ...headers, "Content-Type": "application/json", Authorization: `Bearer ${token}` },
        body: "{}",
        signal,
      })
      if (!answer.ok) throw new Error(`${name} : ${answer.status}`)
      return answer.json()
    },
  }
}
