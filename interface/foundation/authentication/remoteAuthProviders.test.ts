// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest"
import { startIdentityService } from "#tests/stand-ins/identity/identityService.ts"

// Stored sessions and stubbed settings would otherwise decide how the next test's page starts.
afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
  vi.resetModules()
  localStorage.clear()
})

/** The page as it starts, with what the deployment gave and what the last page left. */
async function startPage() {
  // Makes the imports below run afresh, as on a page load. `localStorage` is left alone, which is
  // how a second page finds the session of the first.
  vi.resetModules()
  // Imported here and not at the top, so that the modules start after the test has set its
  // environment. The bridge comes from the same fresh set, so it is the one that receives the
  // providers.
  const { installRemoteAuthProviders } = await import("./remoteAuthProviders.ts")
  const { ipcBridge } = await import("../bridge/ipcBridge.ts")
  const { tenantKey } = await import("../storage/tenantStorage.ts")
  installRemoteAuthProviders()
  return { ...ipcBridge.remoteAuth, tenantKey }
}

test("without the identity service the owner of the computer is there at once, and has no account", async () => {
  window.orvelDesktop = {
    localUser: async () => ({ username: "camille", hostname: "poste" }),
  } as unknown as typeof window.orvelDesktop
  const page = await startPage()
  const owner = {
    success: true,
    data: { user: expect.objectContaining({ id: "local-owner", username: "camille" }) },
  }
  expect(await page.status.invoke({})).toEqual(owner)
  // Any credentials are accepted, because the local owner does not sign in.
  expect(await page.login.invoke({ username: "x", password: "y" })).toEqual(owner)
  expect(await page.register.invoke({ email: "x@y.fr", password: "y" })).toMatchObject({ success: false })
  delete window.orvelDesktop
})

test("a user on site without a network stays signed in, with the firm's own storage", async () => {
  const service = await startIdentityService()
  service.accounts.create({
    email: "camille@atelier.example",
    password: "Chantier-2025",
    tenantId: "cabinet-1",
  })
  // Tokens are already expired when issued, so a page cannot rely on them without trying to renew,
  // which is what fails later without a network.
  service.accounts.setAccessTokenSeconds(-1)
  vi.stubEnv("ORVEL_IDENTITY_URL", service.url)
  vi.stubEnv("ORVEL_IDENTITY_ANONYMOUS_TOKEN", service.anonymousToken)

  const atTheOffice = await startPage()
  // Before any sign-in the status is a failure with a null user and no message.
  expect(await atTheOffice.status.invoke({})).toEqual({ success: false, data: { user: null } })
  const refused = await atTheOffice.login.invoke({ username: "camille@atelier.example", password: "faux" })
  expect(refused).toEqual({ success: false, msg: "Email ou mot de passe incorrect." })
  const signedIn = await atTheOffice.login.invoke({
    username: " camille@atelier.example ",
    password: "Chantier-2025",
  })

  // From here on requests fail as they do offline, though the service is still running.
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("Failed to fetch")))
  // A second page load that shares only `localStorage` with the first.
  const onSite = await startPage()
  // The same user record as at sign-in, although the session could not be renewed.
  expect(await onSite.status.invoke({})).toEqual(signedIn)
  // The same key on both pages means that drafts written at the office are found on site; the firm
  // in it has to come from what was stored.
  expect(onSite.tenantKey("brouillon")).toBe(atTheOffice.tenantKey("brouillon"))
  expect(onSite.tenantKey("brouillon")).toMatch(/^orvel:cabinet-1:/)
  await service.stop()
})
