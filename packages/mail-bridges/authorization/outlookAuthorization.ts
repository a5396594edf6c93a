/*
 * Gives the mailbox connection what is particular to Outlook: the consent page, the token requests
 * and the form of the stored record. The user consents on Microsoft's login host, while codes and
 * refresh tokens are exchanged through the gateway. Each token answer is laid over the previous
 * record, and `read` turns a record back into common terms. Nothing is stored here; only the
 * client's settings are remembered between calls.
 */
import type { MailEnvironment } from "../provider.ts"
import { timedRequest } from "../timedRequest.ts"
import { tokenPayload } from "../tokenPayload.ts"
import { askGateway, AUTHORIZATION_LIMIT, type TokenAnswer } from "./gateway.ts"
import type { AuthorizationProvider, OwnedTokens } from "./mailboxAuthorization.ts"

/**
 * The fields are optional because a new connection starts from a record that holds the owner
 * alone.
 */
export interface OutlookTokenRecord extends OwnedTokens {
  readonly accessToken?: string
  readonly refreshToken?: string
  /** ISO 8601, UTC. */
  readonly expiresOn?: string
  readonly account?: OutlookAccount | null
}

interface OutlookAccount {
  readonly homeAccountId: string
  readonly environment: string
  readonly tenantId: string
  readonly username: string
}

interface OutlookClient {
  readonly client_id: string
  readonly tenant: string
  readonly redirect_uri: string
}

/**
 * Microsoft's name for sign-in without a fixed organisation.
 */
const DEFAULT_TENANT = "common"
const DEFAULT_REDIRECT_URI = "http://127.0.0.1:4846/oauth2callback"

/**
 * Put before the three Graph permissions only; `offline_access` belongs to the sign-in service and
 * takes no prefix.
 */
const SCOPE_PREFIX = "https://graph.microsoft.com/"
// Without `offline_access` no refresh token comes, and the mailbox stops after its first hour.
const SCOPES_OUTLOOK = [
  ...["Mail.ReadWrite", "Mail.Send", "User.Read"].map((scope) => SCOPE_PREFIX + scope),
  "offline_access",
]

export function outlookAuthorization(
  environment: MailEnvironment,
): AuthorizationProvider<OutlookTokenRecord> {
  const { clock, hosts, log } = environment
  const scope = SCOPES_OUTLOOK.join(" ")
  // Filled by the first consent that succeeds, then kept as long as this provider. A failed
  // request leaves it null, so the next consent asks again.
  let client: OutlookClient | null = null

  // An empty tenant or redirect address counts as absent and takes the default. A missing client
  // has none and fails here, before a page is opened.
  async function fetchOutlookOAuthConfig(): Promise<OutlookClient> {
    const answer = await askGateway(environment, "/oauth/config")
    if (!answer.ok) throw new Error(`[outlook-auth] /oauth/config a échoué (HTTP ${answer.status})`)
    const { outlook } = JSON.parse(answer.text) as { outlook?: Partial<OutlookClient> }
    if (!outlook?.client_id) throw new Error("[outlook-auth] /oauth/config: outlook.client_id manquant")
    return {
      client_id: outlook.client_id,
      tenant: outlook.tenant || DEFAULT_TENANT,
      redirect_uri: outlook.redirect_uri || DEFAULT_REDIRECT_URI,
    }
  }

  // Sends the same scopes for both actions. On failure the gateway's own text ends the message,
  // and `trim` removes the space left when that text is empty.
  async function askTokens(action: "exchange" | "refresh", body: object): Promise<TokenAnswer> {
    const answer = await askGateway(environment, `/oauth/outlook/${action}`, { ...body, scope })
    if (answer.ok) return JSON.parse(answer.text)
    const name = action === "exchange" ? "échange" : "refresh"
    throw new Error(`[outlook-auth] ${name} backend échoué (HTTP ${answer.status}) ${answer.text}`.trim())
  }

  return {
    storeKey: "outlook-tokens",
    renewalMargin: 300_000,
    forgetsUnowned: true,
    texts: {
      signInFirst: "Connectez-vous à Orvel avant de connecter Outlook.",
      noPendingFlow: "[outlook-auth] No pending OAuth flow (call getAuthUrlAsync first)",
      flowExpired: "[outlook-auth] OAuth flow expired (>10 min) — please restart login",
      stateMismatch: "[outlook-auth] OAuth state mismatch — possible CSRF attack, login aborted",
      cancelled: "Connexion Outlook annulée.",
      noTokenObtained: "Echec authentification Outlook",
      notConnected: "Outlook non connecte",
      overtaken: "Connexion Outlook remplacée ou déconnectée.",
      noTokenLeft: "Outlook non connecte",
    },

    // With `response_mode` set to `query`, the code comes back in the query string of the redirect
    // address.
    async consentPage() {
      client ??= await fetchOutlookOAuthConfig()
      return {
        address: `${hosts.microsoftLogin}/${encodeURIComponent(client.tenant)}/oauth2/v2.0/authorize`,
        clientId: client.client_id,
        redirectUri: client.redirect_uri,
        options: { response_mode: "query" },
        scopes: SCOPES_OUTLOOK,
      }
    },

    exchange: (code, flow) =>
      askTokens("exchange", { code, code_verifier: flow.codeVerifier, redirect_uri: flow.redirectUri }),
    renew: (refreshToken) => askTokens("refresh", { refresh_token: refreshToken }),

    // Starts from nothing but the owner, so a new connection inherits no refresh token or account
    // from the mailbox before it.
    firstTokens: (owner) => ({ orvel_owner: owner }),
    toStoredTokens: (answer, previous) =>
      toStoredTokens(answer, previous, clock.now(), new URL(hosts.microsoftLogin).host),

    // A missing or unreadable date becomes 0. Such a token looks expired and is renewed if there
    // is a refresh token.
    read: (tokens) => ({
      accessToken: tokens.accessToken,
      refreshToken: tokens.refreshToken,
      expiry: Date.parse(tokens.expiresOn ?? "") || 0,
      address: tokens.account?.username,
    }),

    // Must not throw: the record is already gone when this runs, and the user's disconnection has
    // succeeded whatever Microsoft answers.
    async signOut(accessToken) {
      try {
        const answer = await timedRequest(environment, `${hosts.microsoftLogin}/common/oauth2/v2.0/logout`, {
          limit: AUTHORIZATION_LIMIT,
          method: "POST",
          body: new URLSearchParams({ token: accessToken }),
        })
        log(`[outlook-auth] server-side logout status: ${answer.status}`)
      } catch (error) {
        log(`[outlook-auth] server-side logout failed (ignored): ${String(error)}`)
      }
    },
  }
}

/**
 * What the answer lacks stays as it was, the owner included. With `expires_in` 3600, the expiry is
 * `now` plus 3,600,000 ms; without a number, the old date stays.
 */
function toStoredTokens(
  answer: TokenAnswer,
  previous: OutlookTokenRecord,
  now: number,
  loginHost: string,
): OutlookTokenRecord {
  const seconds = answer.expires_in
  return {
    ...previous,
    accessToken: textOr(answer.access_token, previous.accessToken),
    refreshToken: textOr(answer.refresh_token, previous.refreshToken),
    expiresOn:
      typeof seconds === "number" ? new Date(now + seconds * 1000).toISOString() : previous.expiresOn,
    account: accountOf(answer.id_token, previous.account ?? null, loginHost),
  }
}

function accountOf(
  idToken: unknown,
  previous: OutlookAccount | null,
  loginHost: string,
): OutlookAccount | null {
  const { preferred_username, upn, email, tid } = tokenPayload(idToken)
  // The order is the preference: `email` serves only when the other two aren't text.
  const username = [preferred_username, upn, email].find((name) => typeof name === "string")
  if (!username) return previous
  // The first identifier is kept for good: if the username changes later, `homeAccountId` still
  // holds the old one.
  return {
    homeAccountId: previous?.homeAccountId ?? username,
    environment: previous?.environment ?? loginHost,
    tenantId: textOr(tid, previous?.tenantId) ?? "",
    username,
  }
}

/**
 * Empty text counts as absent, so it can't erase a stored token.
 */
function textOr(value: unknown, previous: string | undefined): string | undefined {
  return typeof value === "string" && value ? value : previous
}
