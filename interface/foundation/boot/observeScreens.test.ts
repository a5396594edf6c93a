// @vitest-environment happy-dom
import { expect, test, vi } from "vitest"
import { hostedAuthModule } from "../access/hostedAuth.ts"
import { onSessionExpired } from "../access/sessionExpiry.ts"
import { observeScreens } from "./observeScreens.ts"

test("before the sign-in nothing is sent, and no session is said to have expired", async () => {
  // The mocks read this variable at each call, so giving it a value later signs the user in
  // without mounting anything again.
  let token: string | null = null
  vi.spyOn(hostedAuthModule, "isHostedAuthConfigured").mockReturnValue(true)
  vi.spyOn(hostedAuthModule, "accessToken").mockImplementation(async () => token ?? undefined)
  vi.spyOn(hostedAuthModule, "accessTokenOrNull").mockImplementation(async () => token)
  const send = vi.fn<typeof fetch>(async () => new Response())
  vi.stubGlobal("fetch", send)
  const expired = vi.fn<() => void>()
  onSessionExpired(expired)
  observeScreens()

  // Raises a failure to observe, then hides the page, which makes the waiting events leave. The
  // timeout lets the promises of the sending run before the test looks.
  const failAndLeave = async () => {
    window.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason: new RangeError() }))
    window.dispatchEvent(new Event("pagehide"))
    await new Promise((resolve) => setTimeout(resolve))
  }
  await failAndLeave()
  expect([send.mock.calls, expired.mock.calls]).toEqual([[], []])
  token = "jeton"
  await failAndLeave()
  // The first request ever sent is the one made after the token appeared, and it carries the name
  // of the error.
  expect(send.mock.calls[0]![1]!.body).toContain("RangeError")
})
