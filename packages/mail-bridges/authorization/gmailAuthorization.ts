import type { MailEnvironment } from "../provider.ts"
import { timedRequest } from "../timedRequest.ts"
import { askGateway, AUTHORIZATION_LIMIT, type TokenAnswer } from "./gateway.ts"
import type { AuthorizationProvider, OwnedTokens } from "./mailboxAuthorization.ts"

/** `agent` is the assistant's own connection: it reads and composes, and cannot file the user's mails. */
export type GmailPurpose = "classic" | "agent"

/** Holds every field of Google's answer too, under the names that Google gives them. */
export interface GmailTokenRecord extends OwnedTokens {
  readonly access_token?: string
  readonly refresh_token?: string
  readonly expiry_date?: number
  readonly oauth_client_id?: string
  readonly oauth_purpose?: GmailPurpose
  readonly account_email?: string
}

export const DEFAULT_REDIRECT_URI = "http://127.0.0.1:4847/oauth2callback"

const SCOPE_PREFIX = "https://www.googleapis.com/auth/"
const SCOPES_GMAIL: Record<GmailPurpose, string[]> = {
  classic: ["gmail.modify", "userinfo.email"],
  agent: ["gmail.readonly", "gmail.compose", "userinfo.email"],
}

const STORE_KEYS: Record<GmailPurpose, string> = { classic: "gmail-tokens", agent: "gmail-agent-tokens" }

export function gmailAuthorization(
  purpose: GmailPurpose,
  environment: MailEnvironment,
): AuthorizationProvider<GmailTokenRecord> {
  const { clock, hosts } = environment

  async function clientId(): Promise<string> {
    const path = purpose === "agent" ? oauthPath("agent", "config") : "/oauth/config"
    const answer = await askGateway(environment, path)
    if (!answer.ok) throw new Error("Connexion Gmail indisponible pour cet usage. Réessayez plus tard.")
    const { google } = JSON.parse(answer.text) as { google?: { client_id?: string; redirect_uri?: string } }
    if (!google?.client_id) throw new Error("Client Gmail non configuré pour cet usage.")
    if (google.redirect_uri && google.redirect_uri !== DEFAULT_REDIRECT_URI) {
      throw new Error("Retour de connexion Gmail non pris en charge.")
    }
    return google.client_id
  }

  return {
    storeKey: STORE_KEYS[purpose],
    renewalMargin: 60_000,
    forgetsUnowned: false,
    texts: {
      signInFirst: "Connectez-vous à Orvel avant de connecter Gmail.",
      noPendingFlow: "[gmail-auth] No pending OAuth flow (call getAuthUrl first)",
      flowExpired: "[gmail-auth] OAuth flow expired (>10 min) — please restart login",
      stateMismatch: "[gmail-auth] OAuth state mismatch — possible CSRF attack, login aborted",
      cancelled: "Connexion Gmail annulée.",
      noTokenObtained: "Google n’a pas retourné de jeton Gmail.",
      notConnected: "Connectez Gmail pour l’agent ou Courrier dans Réglages > E-mail pour ce compte Orvel.",
      overtaken: "Connexion Gmail remplacée ou déconnectée.",
      noTokenLeft: "Gmail non connecte",
    },

    async consentPage() {
      return {
        address: `${hosts.googleAuthorization}/o/oauth2/v2/auth`,
        clientId: await clientId(),
        redirectUri: DEFAULT_REDIRECT_URI,
        options: { access_type: "offline" },
        scopes: SCOPES_GMAIL[purpose].map((scope) => SCOPE_PREFIX + scope),
      }
    },

    async exchange(code, flow) {
      const answer = await askGateway(environment, oauthPath(purpose, "exchange"), {
        code,
        code_verifier: flow.codeVerifier,
        redirect_uri: flow.redirectUri,
        client_id: flow.clientId,
      })
      if (!answer.ok) throw new Error(`[gmail-auth] échange backend échoué (HTTP ${answer.status})`)
      return JSON.parse(answer.text)
    },

    async renew(refreshToken, tokens) {
      const answer = await askGateway(environment, oauthPath(purpose, "refresh"), {
        refresh_token: refreshToken,
        client_id: tokens.oauth_client_id,
      })
      if (!answer.ok) throw new Error(`[gmail-auth] refresh backend échoué (HTTP ${answer.status})`)
      const renewed: TokenAnswer = JSON.parse(answer.text)
      if (!renewed.access_token) throw new Error("Renouvellement Gmail sans jeton d’accès.")
      return renewed
    },

    firstTokens: (owner, flow) => ({
      oauth_client_id: flow.clientId,
      orvel_owner: owner,
      oauth_purpose: purpose,
    }),
    toStoredTokens: (answer, previous) => toStoredTokens(answer, previous, clock.now()),

    read: (tokens) => ({
      accessToken: tokens.access_token,
      refreshToken: tokens.refresh_token,
      expiry: tokens.expiry_date,
      address: tokens.account_email,
    }),

    accepts: (tokens) =>
      purpose === "classic" || (tokens.oauth_purpose === "agent" && Boolean(tokens.oauth_client_id)),

    // Google gives the agent its rights by client: a record of another client may hold wider ones.
    ...(purpose === "agent" && {
      async verify(tokens: GmailTokenRecord) {
        if (tokens.oauth_client_id !== (await clientId())) {
          throw new Error("Connectez Gmail pour l’agent dans Réglages > E-mail.")
        }
      },
    }),

    mailboxAddress: {
      async ask(accessToken) {
        const answer = await timedRequest(environment, `${hosts.googleUserInfo}/oauth2/v2/userinfo`, {
          limit: AUTHORIZATION_LIMIT,
          headers: { Authorization: `Bearer ${accessToken}` },
        })
        return answer.ok ? (JSON.parse(answer.text).email ?? null) : null
      },
      remember: (tokens, address) => ({ ...tokens, account_email: address }),
    },
  }
}

function oauthPath(purpose: GmailPurpose, action: "config" | "exchange" | "refresh"): string {
  return `/oauth/google/${purpose === "agent" ? "agent/" : ""}${action}`
}

function toStoredTokens(answer: TokenAnswer, previous: GmailTokenRecord, now: number): GmailTokenRecord {
  const { expires_in: seconds, ...received } = answer
  return {
    ...previous,
    ...received,
    // Google gives a refresh token at the first consent only.
    refresh_token: (received.refresh_token as string | undefined) || previous.refresh_token,
    ...(typeof seconds === "number" && { expiry_date: now + seconds * 1000 }),
  } as GmailTokenRecord
}
