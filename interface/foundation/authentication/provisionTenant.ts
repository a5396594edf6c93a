/*
 * Makes sure the signed-in user's access token names a firm, and asks the web application to
 * create one when it does not. The token is the only record consulted: it is read first, and read
 * again after a refresh once the firm exists. Failures come back as French text in `error`, not as
 * exceptions.
 */
import { deploymentSettings } from "../access/deploymentSettings.ts"
import { frAuthError } from "../access/frAuthError.ts"
import { hostedAuthModule, type HostedAuth } from "../access/hostedAuth.ts"
import { tenantIdFromToken } from "../access/signInTokens.ts"

/**
 * Both fields null means that no firm is known although nothing failed, as when nobody is signed
 * in.
 */
export interface Provisioning {
  tenantId: string | null
  error: string | null
}

/** The signed-in user's firm, created by the hosted web application at the first sign-in. Needs no network afterwards. */
export async function ensureTenantProvisioned(
  hosted: HostedAuth = hostedAuthModule,
  webApplicationUrl: string = deploymentSettings.webApplicationUrl,
): Promise<Provisioning> {
  try {
    const { storedSession, refresh } = await hosted.hostedAuthClient()
    const token = storedSession()?.access_token
    if (!token) return { tenantId: null, error: null }
    const tenantId = tenantIdFromToken(token)
    // The path of later calls: the firm is read from the stored token, with no request to
    // `/onboarding`.
    if (tenantId) return { tenantId, error: null }

    const answer = await fetch(`${webApplicationUrl}/onboarding`, {
      method: "POST",
      headers: { authorization: `Bearer ${token}` },
      signal: AbortSignal.timeout(15_000),
    })
    if (!answer.ok) return { tenantId: null, error: refusalText(answer.status) }
    // The token in hand was issued before the firm existed and cannot name it, so a new one is
    // fetched before reading again.
    const { error } = await refresh()
    if (error) return { tenantId: null, error: frAuthError(error.message) }
    // Asks for the stored session anew, because `token` still holds the old value.
    return { tenantId: tenantIdFromToken(storedSession()?.access_token ?? "") ?? null, error: null }
  } catch {
    return { tenantId: null, error: "Services Orvel injoignables — vérifiez votre connexion." }
  }
}

/**
 * A 503 invites the user to try again; another status is quoted, as in "(code 502)".
 */
function refusalText(status: number): string {
  return status === 503
    ? "Service d’inscription momentanément indisponible. Réessayez dans un instant."
    : `Création de votre espace impossible (code ${status}).`
}
