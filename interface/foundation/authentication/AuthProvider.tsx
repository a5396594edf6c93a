/*
 * Holds who is signed in and shares it, with the operations that change it, through a context. A
 * check, a sign-in and a sign-out all end in `settle`, the one place where the user is replaced,
 * which also cancels a check still running. An expiry signal from elsewhere in the page signs out
 * too, but keeps the local conversation state, whereas a deliberate departure clears it. A ref
 * records how the session stands, so that signals arriving during or after a departure are told
 * apart from a real expiry.
 */
import { createContext, use, useCallback, useEffect, useMemo, useRef, useState, type ReactNode } from "react"
import type { RemoteUser } from "#common/identity/remoteUser.ts"
import { onSessionExpired, takeSessionExpiredNotice } from "../access/sessionExpiry.ts"
import { hasDesktopBridge } from "../bridge/desktopApi.ts"
import { clearAuthCache } from "../state/csrfCookie.ts"
import { clearLocalConversationState } from "../storage/clearLocalConversationState.ts"
import { localStore } from "../storage/safeStorage.ts"
import { desktopSignIn } from "./desktopSignIn.ts"
import { hostSignIn } from "./hostSignIn.ts"
import type { Credentials, SignInFailure, SignInService } from "./signInService.ts"

export type AuthStatus = "checking" | "authenticated" | "unauthenticated"

interface AuthState {
  /** False until the first check or sign-in has answered; nothing is shown before. */
  ready: boolean
  status: AuthStatus
  user: RemoteUser | null
}

/** None of the operations rejects. */
export interface AuthContextValue extends AuthState, Omit<SignInService, "currentUser" | "login"> {
  login(credentials: Credentials): Promise<{ success: true } | SignInFailure>
  refresh(): Promise<void>
  clearAuthCache(): void
}

const AuthContext = createContext<AuthContextValue | null>(null)

export function useAuth(): AuthContextValue {
  const value = use(AuthContext)
  if (!value) throw new Error("useAuth must be used within an AuthProvider")
  return value
}

const LOCAL_STATE_OWNER_KEY = "orvel_local_state_owner"

/** After an expired session the user finds everything again; another user finds nothing of it. */
function keepLocalStateOf(user: RemoteUser): void {
  const owner = localStore.get(LOCAL_STATE_OWNER_KEY)
  // With no owner recorded, what is there is kept and adopted by this user. Camille after Camille
  // keeps it too; Nadia after Camille starts empty.
  if (owner !== null && owner !== user.id) clearLocalConversationState()
  localStore.set(LOCAL_STATE_OWNER_KEY, user.id)
}

const IN_DESKTOP = hasDesktopBridge()

interface AuthProviderProps {
  children: ReactNode
  service?: SignInService
}

export function AuthProvider({
  children,
  service = IN_DESKTOP ? desktopSignIn : hostSignIn,
}: AuthProviderProps) {
  const [state, setState] = useState<AuthState>({ ready: false, status: "checking", user: null })
  const checking = useRef<AbortController>(undefined)
  /** How the session stands: calls still under way when the user leaves find no token either, and mean nothing. */
  const session = useRef<"open" | "expired" | "left">("left")

  const settle = useCallback((user: RemoteUser | null) => {
    // A check begun before a sign-in or sign-out would answer about an older situation; once
    // aborted, its result is ignored.
    checking.current?.abort()
    if (user) {
      session.current = "open"
      // A late call may have told once more the end of the session before.
      takeSessionExpiredNotice()
      keepLocalStateOf(user)
    }
    setState({ ready: true, status: user ? "authenticated" : "unauthenticated", user })
  }, [])

  /** The last check decides: an earlier one still running is dropped. */
  const check = useCallback(async () => {
    checking.current?.abort()
    const { signal } = (checking.current = new AbortController())
    const user = await service.currentUser(signal)
    // Null means that nobody is signed in and settles as such, while undefined leaves the state
    // untouched. The signal is tested after the wait because a newer check or a sign-in may have
    // happened meanwhile.
    if (user !== undefined && !signal.aborted) settle(user)
  }, [service, settle])

  useEffect(() => {
    void check()
    return () => checking.current?.abort()
  }, [check])

  // Memoised so that the operations keep their identity when the state changes, and effects that
  // depend on them do not run again.
  const operations = useMemo(
    () => ({
      refresh() {
        // In the desktop application the previous status stays in place while the check runs.
        if (!IN_DESKTOP) setState((previous) => ({ ...previous, status: "checking" }))
        return check()
      },
      async login(credentials: Credentials) {
        const answer = await service.login(credentials)
        if (answer.success) settle(answer.user)
        else setState((previous) => ({ ...previous, ready: true }))
        // The user is left out of the answer; callers read it from the context.
        return answer.success ? { success: true as const } : answer
      },
      async logout() {
        // Must come before the call: an expiry signalled while the service signs out would
        // otherwise find the session open and start a second logout.
        session.current = "left"
        await service.logout()
        settle(null)
        clearLocalConversationState()
      },
      async deleteAccount() {
        // Provisional: calls cut short by the deletion must not count as an expiry. A refusal puts
        // the session back to open, so that a later expiry is acted on again.
        session.current = "left"
        const answer = await service.deleteAccount()
        if (answer.success) {
          settle(null)
          clearAuthCache()
          clearLocalConversationState()
        } else session.current = "open"
        return answer
      },
      register: service.register,
      resendVerification: service.resendVerification,
      clearAuthCache,
    }),
    [service, check, settle],
  )

  useEffect(
    () =>
      onSessionExpired(() => {
        // Someone who left on purpose gets no expiry notice at the sign-in page, so the flag just
        // raised is taken back.
        if (session.current === "left") takeSessionExpiredNotice()
        // When several calls fail together, the first signal alone signs out. The flag stays, and
        // the sign-in page can still give the notice.
        if (session.current !== "open") return
        session.current = "expired"
        // What the user had begun stays for the next sign-in.
        void service.logout().then(() => settle(null))
      }),
    [service, settle],
  )

  // Consumers render again when the state or the operations change, not each time the provider
  // itself renders.
  const value = useMemo(() => ({ ...state, ...operations }), [state, operations])
  return <AuthContext value={value}>{children}</AuthContext>
}
