// @vitest-environment happy-dom
import { act, cleanup, render, renderHook, waitFor } from "@testing-library/react"
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import type { RemoteUser } from "#common/identity/remoteUser.ts"
import { signalSessionExpired, takeSessionExpiredNotice } from "../access/sessionExpiry.ts"
import { LOCAL_CONVERSATIONS_KEY } from "../state/storageKeys.ts"
import { AuthProvider, useAuth } from "./AuthProvider.tsx"
import type { SignInService } from "./signInService.ts"

const userNamed = (id: string): RemoteUser => ({
  id,
  username: id,
  email: "",
  approved: true,
  admin: false,
  emailVerified: true,
})

/**
 * Read each time `currentUser` is called, so a test can change who the next check finds without
 * replacing the mock.
 */
let signedIn: RemoteUser | null
const service = {
  currentUser: vi.fn<SignInService["currentUser"]>(async () => signedIn),
  login: vi.fn<SignInService["login"]>(async ({ username }) => ({
    success: true,
    user: userNamed(username),
  })),
  logout: vi.fn<SignInService["logout"]>(async () => undefined),
  deleteAccount: vi.fn<SignInService["deleteAccount"]>(),
  register: vi.fn<SignInService["register"]>(),
  resendVerification: vi.fn<SignInService["resendVerification"]>(),
}

/**
 * Waits until the first check has settled; otherwise its late answer could mix with what the test
 * does next.
 */
async function openPage(user: string | null) {
  signedIn = user === null ? null : userNamed(user)
  const { result } = renderHook(useAuth, {
    wrapper: ({ children }) => <AuthProvider service={service}>{children}</AuthProvider>,
  })
  await waitFor(() => expect(result.current.ready).toBe(true))
  return result
}

/**
 * What the user had begun, as stored: "{}" means it was kept, null that it was cleared.
 */
const begun = () => localStorage.getItem(LOCAL_CONVERSATIONS_KEY)

beforeEach(() => localStorage.setItem(LOCAL_CONVERSATIONS_KEY, "{}"))
afterEach(() => {
  cleanup()
  localStorage.clear()
  sessionStorage.clear()
  // Forgets the recorded calls between tests, on which `toHaveBeenCalledOnce` depends; the default
  // implementations stay.
  vi.clearAllMocks()
})

test("an expired session signs out with a notice, and the same user finds everything again", async () => {
  const auth = await openPage("camille")
  await act(async () => {
    // The first signal moves the session from open to expired, so the second finds it no longer
    // open and does not start another logout.
    signalSessionExpired()
    signalSessionExpired()
  })
  expect(auth.current).toMatchObject({ status: "unauthenticated", user: null })
  expect(service.logout).toHaveBeenCalledOnce()
  expect(takeSessionExpiredNotice()).toMatch(/expiré/)
  await act(() => auth.current.login({ username: "camille", password: "x" }))
  expect(begun()).toBe("{}")

  // A late call of the expired session must not speak at the next sign-out.
  await act(async () => signalSessionExpired())
  takeSessionExpiredNotice()
  // The session is already expired, so this raises the flag and nothing else. The login that
  // follows has to drop it, or the last expectation would find a notice after an ordinary
  // sign-out.
  signalSessionExpired()
  await act(() => auth.current.login({ username: "camille", password: "x" }))
  await act(() => auth.current.logout())
  expect(takeSessionExpiredNotice()).toBeUndefined()
})

// Camille stays recorded as the owner of the local state after the expiry. Nadia's id differs from
// it, so her sign-in clears that state.
test("after an expired session another user finds nothing of it", async () => {
  const auth = await openPage("camille")
  await act(async () => signalSessionExpired())
  await act(() => auth.current.login({ username: "nadia", password: "x" }))
  expect(begun()).toBeNull()
})

test("leaving clears what was begun, and the calls it cuts short give no notice", async () => {
  const auth = await openPage("camille")
  // The signal arrives while the logout is still running. The session is already marked as left,
  // so the listener consumes the flag and does not call `logout` a second time.
  service.logout.mockImplementationOnce(async () => signalSessionExpired())
  await act(() => auth.current.logout())
  expect(auth.current.status).toBe("unauthenticated")
  expect(service.logout).toHaveBeenCalledOnce()
  expect(takeSessionExpiredNotice()).toBeUndefined()
  expect(begun()).toBeNull()
})

// The same page goes through both answers: the refusal must leave the status and the local state
// as they were, and the acceptance must then change both.
test("a refused deletion changes nothing; an accepted one signs out", async () => {
  const auth = await openPage("camille")
  service.deleteAccount.mockResolvedValueOnce({ success: false, message: "Un projet est partagé." })
  expect(await act(() => auth.current.deleteAccount())).toEqual({
    success: false,
    message: "Un projet est partagé.",
  })
  expect([auth.current.status, begun()]).toEqual(["authenticated", "{}"])
  service.deleteAccount.mockResolvedValueOnce({ success: true })
  await act(() => auth.current.deleteAccount())
  expect([auth.current.status, begun()]).toEqual(["unauthenticated", null])
})

test("the last check decides", async () => {
  const auth = await openPage(null)
  const slow = Promise.withResolvers<RemoteUser | null>()
  // Holds back the answer of the next check alone; the one after it uses the default
  // implementation again.
  service.currentUser.mockReturnValueOnce(slow.promise)
  const first = auth.current.refresh()
  signedIn = userNamed("camille")
  await act(() => auth.current.refresh())
  await act(async () => {
    // The older check answers last, with nobody signed in. Its signal was aborted when the second
    // check began, so this null must not replace Camille.
    slow.resolve(null)
    await first
  })
  expect(auth.current.user?.id).toBe("camille")
})

test("outside its provider the hook says so", () => {
  // React also reports an error thrown while rendering to the console; silencing it keeps the test
  // output readable.
  vi.spyOn(console, "error").mockImplementation(() => undefined)
  const Outside = () => useAuth() && null
  expect(() => render(<Outside />)).toThrow("useAuth must be used within an AuthProvider")
})
