import type { User } from "@supabase/auth-js"
import { desktopApi } from "../bridge/desktopApi.ts"
import { dispatchWindowEvent } from "../state/windowEvents.ts"
import { localStore, type SafeStorage } from "../storage/safeStorage.ts"
import { deploymentSettings } from "./deploymentSettings.ts"
import { frAuthError } from "./frAuthError.ts"
import { createHostedClient, type HostedClient } from "./hostedClient.ts"
import { signalSessionExpired } from "./sessionExpiry.ts"

export interface HostedAuthOptions {
  identityUrl: string
  identityAnonymousToken: string
  storage: SafeStorage
  fetch: typeof fetch
  networkBack(signal: AbortSignal): Promise<void>
  /** Tells the desktop process whose mailboxes may be read: the holder of the token, or nobody. */
  mailSession(token: string | null): Promise<void>
  /** A sign-in succeeded or a sign-out ended. */
  sessionChanged(): void
  /** Also by the service or by another window, where the next user may sign in: this one must not go on for him. */
  sessionEnded(): void
}

/** Error texts are French, ready to show. */
export interface SignInResult {
  user: User | null
  error: string | null
}

export type HostedAuth = ReturnType<typeof createHostedAuth>

export function createHostedAuth(options: HostedAuthOptions) {
  /** Counts the sign-outs: a token read across one belongs to nobody any more. */
  let sessionGeneration = 0
  let client: Promise<HostedClient> | undefined
  let handedOver: { token: string | null; done: Promise<void> } | undefined

  /**
   * The desktop process checks each new token with the identity service, and forgets it when another window signs out:
   * it is told at every read, but only the first telling of a token is worth waiting for.
   */
  function handToMailSession(token: string | null): Promise<void> {
    const told = options.mailSession(token)
    const done = told.catch(() => undefined)
    if (handedOver?.token !== token) handedOver = { token, done }
    return token === null ? told : handedOver.done
  }

  /** Loaded at the first need, so that an installation without the service pays nothing for it. */
  function hostedAuthClient(): Promise<HostedClient> {
    client ??= createHostedClient(options).then(
      (created) => {
        created.auth.onAuthStateChange((event, session) => {
          if (event === "SIGNED_OUT") {
            sessionGeneration++
            options.sessionEnded()
          }
          handToMailSession(session?.access_token ?? null).catch(() => undefined)
        })
        return created
      },
      (error: unknown) => {
        client = undefined
        throw error
      },
    )
    return client
  }

  function isHostedAuthConfigured(): boolean {
    return options.identityAnonymousToken !== ""
  }

  /** Rejects as a failed fetch does when the session needs a refresh and there is no network; the session stays. */
  async function accessToken(): Promise<string | undefined> {
    const generation = sessionGeneration
    const session = await (await hostedAuthClient()).session()
    if (generation !== sessionGeneration || !session) return undefined
    await handToMailSession(session.access_token)
    return session.access_token
  }

  async function markSignupLogin(): Promise<void> {
    const { callProcedure } = await hostedAuthClient()
    await callProcedure("orvel_mark_signup_login", AbortSignal.timeout(3_000))
  }

  return {
    isHostedAuthConfigured,
    hostedAuthClient,
    accessToken,

    /** For callers that do without a token when there is none to have. */
    async accessTokenOrNull(): Promise<string | null> {
      if (!isHostedAuthConfigured()) return null
      return (await accessToken().catch(() => undefined)) ?? null
    },

    /** Known without a network, from the session kept on this computer. */
    async currentUser(): Promise<User | undefined> {
      return (await hostedAuthClient()).storedSession()?.user
    },

    async signInPassword(email: string, password: string): Promise<SignInResult> {
      const { auth } = await hostedAuthClient()
      const { data, error } = await auth.signInWithPassword({ email, password })
      if (error) return { user: null, error: frAuthError(error.message, error.status) }
      void markSignupLogin().catch(() => undefined)
      options.sessionChanged()
      return { user: data.user, error: null }
    },

    async signUpPassword(
      email: string,
      password: string,
    ): Promise<SignInResult & { needsConfirmation: boolean }> {
      const { auth } = await hostedAuthClient()
      const { data, error } = await auth.signUp({ email: email.trim(), password })
      if (error)
        return { user: null, needsConfirmation: false, error: frAuthError(error.message, error.status) }
      return { user: data.user, needsConfirmation: !data.session, error: null }
    },

    async resendSignupCode(email: string): Promise<{ error: string | null }> {
      const { auth } = await hostedAuthClient()
      const { error } = await auth.resend({ type: "signup", email: email.trim() })
      return { error: error && frAuthError(error.message, error.status) }
    },

    async sendPasswordReset(email: string): Promise<{ error: string | null }> {
      const { auth } = await hostedAuthClient()
      const { error } = await auth.resetPasswordForEmail(email.trim())
      return { error: error && frAuthError(error.message, error.status) }
    },

    /** Signs out of this computer, with or without a network. */
    async signOut(): Promise<void> {
      sessionGeneration++
      try {
        await handToMailSession(null)
      } finally {
        await (await hostedAuthClient()).signOut()
        options.sessionChanged()
      }
    },
  }
}

/** Resolves when the computer finds a network again, and from time to time in case it is not told. */
function networkBack(signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const settled = new AbortController()
    const done = () => {
      settled.abort()
      clearTimeout(timer)
      resolve()
    }
    const timer = setTimeout(done, 5_000)
    window.addEventListener("online", done, { signal: settled.signal })
    signal.addEventListener("abort", done, { signal: settled.signal })
  })
}

export const hostedAuthModule = createHostedAuth({
  ...deploymentSettings,
  storage: localStore,
  fetch: (input, init) => fetch(input, init),
  networkBack,
  mailSession: async (token) => desktopApi()?.mailSession(token),
  sessionChanged: () => dispatchWindowEvent("orvel:session"),
  sessionEnded: signalSessionExpired,
})
