/*
 * Plays an OAuth sign-in with codes and a proof key, from consent to renewed tokens. A consent
 * page records what was asked under a new code and redirects back with it; the exchange trades
 * that code for tokens, and a refresh token later gives further access tokens. Three maps held in
 * memory link these steps, and `isAllowed` lets other routes check an access token against the
 * last of them.
 */
import { createHash, randomBytes } from "node:crypto"
import { type Context, Hono } from "hono"
import type { ProviderContext } from "./faults.ts"

type Provider = "google" | "outlook"

interface Grant {
  provider: Provider
  clientId: string
  redirectUri: string
  codeChallenge: string
  scope: string
}

const CLIENTS = {
  google: "orvel-gmail.stand-in.test",
  agent: "orvel-gmail-agent.stand-in.test",
  outlook: "orvel-outlook.stand-in.test",
}

/** The providers' consent pages, which consent at once, and the hosted gateway that exchanges and renews tokens. */
export function signIn(addresses: Record<Provider, string>) {
  const app = new Hono<ProviderContext>()
  const codes = new Map<string, Grant>()
  const refreshTokens = new Map<string, Grant>()
  const accessTokens = new Map<string, Provider>()
  // The caller receives this object and may change it at any time, since it is read at each
  // request. `expiresIn` is only announced to the client: no access token lapses here by itself.
  const state = { expiresIn: 3_600, refuses: false }

  function accessToken(provider: Provider): string {
    const token = `${provider}-${randomBytes(12).toString("hex")}`
    accessTokens.set(token, provider)
    return token
  }

  const consent = (provider: Provider) => (context: Context) => {
    const asked = context.req.query()
    const back = new URL(asked["redirect_uri"]!)
    back.searchParams.set("state", asked["state"] ?? "")
    // A refusal still redirects, with the `state` value the client sent, but carries an error in
    // place of a code.
    if (state.refuses) back.searchParams.set("error", "access_denied")
    else {
      const code = randomBytes(12).toString("hex")
      codes.set(code, {
        provider,
        clientId: asked["client_id"]!,
        redirectUri: asked["redirect_uri"]!,
        codeChallenge: asked["code_challenge"]!,
        scope: asked["scope"]!,
      })
      back.searchParams.set("code", code)
    }
    return context.redirect(back.href)
  }
  app.get("/google-accounts/o/oauth2/v2/auth", consent("google"))
  app.get("/microsoft-login/:tenant/oauth2/v2.0/authorize", consent("outlook"))
  app.post("/microsoft-login/common/oauth2/v2.0/logout", async (context) => {
    // Only the access token is forgotten. The refresh token can still obtain another one.
    accessTokens.delete(String((await context.req.parseBody())["token"]))
    return context.body(null, 200)
  })
  app.get("/google-apis/oauth2/v2/userinfo", (context) =>
    isAllowed(context, "google") ? context.json({ email: addresses.google }) : context.body(null, 401),
  )

  app.get("/gateway/oauth/config", (context) =>
    context.json({ google: { client_id: CLIENTS.google }, outlook: { client_id: CLIENTS.outlook } }),
  )
  app.get("/gateway/oauth/google/agent/config", (context) =>
    context.json({ google: { client_id: CLIENTS.agent } }),
  )
  const exchange = async (context: Context) => {
    const { code = "", code_verifier, redirect_uri } = await context.req.json<Record<string, string>>()
    const grant = codes.get(code)
    // The code is deleted before the checks, so it serves once, even when the exchange fails.
    codes.delete(code)
    // The client sent the SHA-256 digest of its verifier at consent and shows the verifier itself
    // now. Hashing it again must give the stored challenge, and the return address must be the
    // same as well.
    const challenge = createHash("sha256").update(String(code_verifier)).digest("base64url")
    if (!grant || grant.codeChallenge !== challenge || grant.redirectUri !== redirect_uri) {
      return context.json({ error: "invalid_grant" }, 400)
    }
    const refreshToken = randomBytes(12).toString("hex")
    refreshTokens.set(refreshToken, grant)
    return context.json({ ...tokens(grant), refresh_token: refreshToken })
  }
  const refresh = async (context: Context) => {
    const { refresh_token } = await context.req.json<{ refresh_token: string }>()
    const grant = refreshTokens.get(refresh_token)
    // Renewal hands out no new refresh token; the client keeps the one it has, which stays good
    // until `revoke`.
    return grant ? context.json(tokens(grant)) : context.json({ error: "invalid_grant" }, 400)
  }
  // The paths share their handlers, so the provider of the new tokens comes from the recorded
  // grant, not from the path.
  for (const path of ["google", "google/agent", "outlook"]) {
    app.post(`/gateway/oauth/${path}/exchange`, exchange)
    app.post(`/gateway/oauth/${path}/refresh`, refresh)
  }

  function tokens({ provider, scope }: Grant) {
    const claims = Buffer.from(JSON.stringify({ preferred_username: addresses.outlook, tid: "tenant" }))
    return {
      access_token: accessToken(provider),
      expires_in: state.expiresIn,
      scope,
      token_type: "Bearer",
      ...(provider === "outlook" && { id_token: `e30.${claims.toString("base64url")}.signature` }),
    }
  }

  function isAllowed(context: Context, provider: Provider): boolean {
    const token = /^Bearer (.+)$/.exec(context.req.header("Authorization") ?? "")?.[1]
    // The token must belong to the provider asked about: one issued for Google does not open
    // Outlook.
    return accessTokens.get(token ?? "") === provider
  }

  return {
    app,
    state,
    accessToken,
    isAllowed,
    /** Takes every right back, as a user does in the provider's settings. */
    revoke(): void {
      accessTokens.clear()
      refreshTokens.clear()
    },
  }
}
