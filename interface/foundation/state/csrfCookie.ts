import { localStore } from "../storage/safeStorage.ts"

/** The serving host's proof, in the web mode, that a request comes from its own page. */
const CSRF_COOKIE = "orvel-csrf-token"

export function readCookie(name: string): string | undefined {
  try {
    const pair = document.cookie.split("; ").find((cookie) => cookie.startsWith(`${name}=`))
    return pair && decodeURIComponent(pair.slice(name.length + 1))
  } catch (error) {
    console.error("Failed to read cookie:", error)
    return undefined
  }
}

/** A cookie is only erased on the path and host it was set for, which the page cannot read: try each. */
export function clearCookie(name: string): void {
  try {
    const expired = `${name}=; expires=Thu, 01 Jan 1970 00:00:00 GMT`
    document.cookie = expired
    document.cookie = `${expired}; path=/`
    document.cookie = `${expired}; path=/; domain=${window.location.hostname}`
  } catch (error) {
    console.error("Failed to clear cookie:", error)
  }
}

export function readCsrfToken(): string | undefined {
  return readCookie(CSRF_COOKIE)
}

export function hasCsrfToken(): boolean {
  return Boolean(readCsrfToken())
}

/** The body of a request to the serving host, with the token it asks for. Lists and texts have no room for it. */
export function withCsrf(body: unknown): unknown {
  const token = readCsrfToken()
  if (!token) return body
  if (body == null) return { _csrf: token }
  return typeof body === "object" && !Array.isArray(body) ? { ...body, _csrf: token } : body
}

/** Forgets what a stale sign-in left in the browser. */
export function clearAuthCache(): void {
  clearCookie(CSRF_COOKIE)
  for (const key of localStore.keys()) if (/auth|csrf|token/.test(key)) localStore.set(key, null)
}
