/*
 * Signs users in and out with the host that serves the page, the session being held in cookies.
 * The POST requests go through `post`, which adds the CSRF token to the body. A refused login
 * passes through `readAnswer` and `loginFailure`, which turn status, message and token state into
 * a coded failure. Request failures are returned as values or logged, not thrown to the caller,
 * and a failure marked `shouldClearCache` goes with clearing the local cache.
 */
import type { RemoteUser } from "#common/identity/remoteUser.ts"
import { clearAuthCache, hasCsrfToken, withCsrf } from "../state/csrfCookie.ts"
import { AUTH_USER_PATH } from "./authUserRoute.ts"
import {
  NETWORK_ERROR,
  type SignInFailure,
  type SignInFailureCode,
  type SignInService,
} from "./signInService.ts"

/**
 * The parsed body is cast to this shape without a check, so its fields are optional and callers
 * test `success` and `user` before using them.
 */
interface HostAnswer {
  success?: boolean
  message?: string
  user?: RemoteUser
}

const STALE_CACHE: SignInFailure = {
  success: false,
  message: "Login failed due to cached data. Please clear your browser cache and try again.",
  code: "csrfError",
  shouldClearCache: true,
}

/** In a browser: a cookie session with the host that serves the page. */
export const hostSignIn: SignInService = {
  // Three outcomes: a user, null when nobody is signed in or the request failed, and undefined
  // when the caller aborted and the answer should be disregarded.
  async currentUser(signal) {
    try {
      const response = await fetch(AUTH_USER_PATH, { credentials: "include", signal })
      const answer = response.ok ? ((await response.json()) as HostAnswer) : undefined
      // Tested after the body is read too, since the abort may come while it is arriving.
      if (signal.aborted) return undefined
      return (answer?.success && answer.user) || null
    } catch (error) {
      if (signal.aborted) return undefined
      console.error("Failed to fetch current user:", error)
      return null
    }
  },

  async login({ username, password, remember }) {
    // Read before the request, because `loginFailure` needs to know whether this attempt started
    // with a token, whatever the cookies hold afterwards.
    const hadToken = hasCsrfToken()
    if (!hadToken) {
      console.warn("CSRF token missing or invalid, clearing cache")
      clearAuthCache()
    }
    try {
      const response = await post("/login", { username, password, remember })
      const answer = await readAnswer(response)
      if (response.ok && answer.success && answer.user) {
        // Runs only if the page has defined this hook, and only once the host has accepted the
        // login.
        window.__websocketReconnect?.()
        return { success: true, user: answer.user }
      }
      const failure = loginFailure(response.status, answer.message, hadToken)
      if (failure.shouldClearCache) clearAuthCache()
      return failure
    } catch (error) {
      console.error("Login error:", error)
      // The error's text decides. "TypeError: Failed to fetch" matches nothing and is a network
      // error; the SyntaxError from an HTML page sent with status 200 matches and counts as stale
      // data.
      if (!/syntaxerror|parse|csrf|cookie/i.test(String(error))) return NETWORK_ERROR
      clearAuthCache()
      return STALE_CACHE
    }
  },

  async register(registration) {
    try {
      const response = await post("/api/auth/register", registration)
      const answer = await readAnswer(response)
      if (response.ok && answer.success && answer.user)
        return { success: true, emailVerified: answer.user.emailVerified }
      // A 409 shares the code of wrong credentials; other statuses take the common mapping, so 503
      // gives "serverError" and 422 gives "unknown".
      const code = response.status === 409 ? "invalidCredentials" : codeOfStatus(response.status)
      // `||` also replaces an empty message.
      return { success: false, message: answer.message || "Registration failed", code }
    } catch (error) {
      console.error("Registration error:", error)
      return NETWORK_ERROR
    }
  },

  async resendVerification() {
    try {
      const response = await post("/api/auth/resend-verification")
      const answer = (await response.json()) as HostAnswer
      return { success: response.ok && answer.success === true, message: answer.message }
    } catch {
      return { success: false, message: "Network error" }
    }
  },

  async logout() {
    // A failed request is only logged, so the local cache is cleared whether or not the host heard
    // of the sign-out.
    await post("/logout").catch((error: unknown) => console.error("Logout error:", error))
    clearAuthCache()
  },

  async deleteAccount() {
    return { success: false, message: "Account deletion is only available in the desktop app" }
  },
}

/**
 * Sends the token even when there is no body: a sign-out posts an object holding `_csrf` alone. An
 * error status does not reject, so callers have to look at `response.ok`.
 */
function post(path: string, body: object | null = null): Promise<Response> {
  return fetch(path, {
    method: "POST",
    credentials: "include",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify(withCsrf(body)),
  })
}

/** A refusal may come with a page in place of our record: its status says enough. */
async function readAnswer(response: Response): Promise<HostAnswer> {
  // Not awaited here, so that a parse error can go on to the caller for a good status or become an
  // empty record for a refusal.
  const answer = response.json() as Promise<HostAnswer>
  return response.ok ? answer : answer.catch(() => ({}))
}

/**
 * For statuses without a meaning of their own at the caller: 429 is too many attempts, 502 a
 * server error, 400 unknown.
 */
function codeOfStatus(status: number): SignInFailureCode {
  if (status === 429) return "tooManyAttempts"
  return status >= 500 ? "serverError" : "unknown"
}

/**
 * Also receives good statuses whose record lacks `success` or `user`; 200 then ends as "unknown".
 * The default message applies when the host sent none.
 */
function loginFailure(status: number, message = "Login failed", hadToken: boolean): SignInFailure {
  if (status === 401) return { success: false, message, code: "invalidCredentials" }
  if (status === 403)
    return {
      success: false,
      message: "Security token expired. Please try again.",
      code: "csrfError",
      shouldClearCache: true,
    }
  const code = codeOfStatus(status)
  // An unexplained refusal is put down to stale data only if the attempt began without a token:
  // 400 with a token stays "unknown", 400 without one becomes `STALE_CACHE`. A 429 or 502 keeps
  // its code either way.
  return code === "unknown" && !hadToken ? STALE_CACHE : { success: false, message, code }
}
