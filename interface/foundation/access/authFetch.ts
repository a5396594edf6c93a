import { hasDesktopBridge } from "../bridge/desktopApi.ts"
import { readOnlyModuleGuard } from "../rights/readOnlyModuleGuard.ts"
import { hostedAuthModule } from "./hostedAuth.ts"
import { createSessionExpiredError } from "./sessionExpiry.ts"

/** The one fetch of every call to the local backend; takes and answers what the page's own fetch does. */
export async function authFetch(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const refusal = readOnlyModuleGuard(input, init)
  if (refusal) return refusal
  const authorisation = await authHeaders()
  if (!authorisation.Authorization) return fetch(input, init)
  const headers = new Headers(init?.headers ?? (input instanceof Request ? input.headers : undefined))
  if (!headers.has("Authorization")) headers.set("Authorization", authorisation.Authorization)
  return fetch(input, { ...init, headers })
}

/**
 * For requests that cannot go through `authFetch`; empty when nobody has to sign in, and in a browser, whose cookie goes
 * by itself.
 */
export async function authHeaders(): Promise<{ Authorization?: string }> {
  if (!hostedAuthModule.isHostedAuthConfigured() || !hasDesktopBridge()) return {}
  const token = await hostedAuthModule.accessToken()
  if (!token) throw createSessionExpiredError()
  return { Authorization: `Bearer ${token}` }
}
