import type { RemoteUser } from "#common/identity/remoteUser.ts"

export type SignInFailureCode =
  "invalidCredentials" | "tooManyAttempts" | "networkError" | "serverError" | "csrfError" | "unknown"

export interface SignInFailure {
  success: false
  message: string
  code: SignInFailureCode
  /** The browser's sign-in data was stale and has been cleared: the user may try again. */
  shouldClearCache?: boolean
}

export interface Credentials {
  username: string
  password: string
  remember?: boolean
}

export interface Registration {
  email: string
  password: string
}

/** How the pages sign in: through the desktop application, or with the host that serves them. Never rejects. */
export interface SignInService {
  /** The signed-in user, or nobody; nothing when the signal cancelled the question. */
  currentUser(signal: AbortSignal): Promise<RemoteUser | null | undefined>
  login(credentials: Credentials): Promise<{ success: true; user: RemoteUser } | SignInFailure>
  register(registration: Registration): Promise<{ success: true; emailVerified: boolean } | SignInFailure>
  resendVerification(): Promise<{ success: boolean; message?: string }>
  logout(): Promise<void>
  deleteAccount(): Promise<{ success: true; graceDays?: number } | { success: false; message: string }>
}

export const NETWORK_ERROR: SignInFailure = {
  success: false,
  message: "Network error. Please try again.",
  code: "networkError",
}
