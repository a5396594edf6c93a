import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { openHostedPage } from "#tests/stand-ins/identity/hostedPage.ts"
import { startIdentityService, type IdentityService } from "#tests/stand-ins/identity/identityService.ts"
import type { HostedAuth } from "../access/hostedAuth.ts"
import { confirmPasswordReset, confirmSignup } from "./confirmCodes.ts"
import { ensureTenantProvisioned } from "./provisionTenant.ts"
import { openSignupAttribution } from "./signupAttribution.ts"

const EMAIL = "nadia@atelier.example"

let service: IdentityService
let hosted: HostedAuth
// The page is opened on the service just started, so the order of these two lines matters.
beforeEach(async () => {
  service = await startIdentityService()
  hosted = openHostedPage(service)
})
afterEach(() => service.stop())

test("a sign-up is confirmed by the code or by the pasted link, then the user signs in", async () => {
  // The spaces are deliberate: the steps below use the bare address, so the sign-up has to have
  // trimmed it.
  const signedUp = await hosted.signUpPassword(` ${EMAIL} `, "Chantier-2025")
  expect(signedUp).toMatchObject({ needsConfirmation: true, error: null })
  // The right password is not enough until the address is confirmed.
  expect((await hosted.signInPassword(EMAIL, "Chantier-2025")).error).toMatch(/jamais été confirmée/)
  expect((await confirmSignup(EMAIL, "000000x", false, hosted)).error).toMatch(/a expiré ou a déjà servi/)

  // The pasted link carries the code's hash after `token_hash=`, in place of the digits a user
  // would type.
  const link = `https://orvel.example/confirmer#token_hash=${service.accounts.codeSentTo(EMAIL).hash}`
  // The address is left empty, because the link alone identifies the sign-up.
  expect(await confirmSignup("", link, false, hosted)).toEqual({ error: null })
  // Confirming does not sign in; the user still has to give the password.
  expect(await hosted.currentUser()).toBeUndefined()
  expect((await hosted.signInPassword(EMAIL, "Chantier-2025")).error).toBeNull()
})

test("a forgotten password is replaced by another one only", async () => {
  service.accounts.create({ email: EMAIL, password: "Chantier-2025" })
  // Each attempt asks for its own code first, so the second does not depend on what the refused
  // one did to the earlier code.
  const reset = async (password: string) => {
    await hosted.sendPasswordReset(EMAIL)
    return confirmPasswordReset(EMAIL, service.accounts.codeSentTo(EMAIL).digits, password, hosted)
  }
  expect((await reset("Chantier-2025")).error).toBe(
    "Le nouveau mot de passe doit être différent de l’ancien.",
  )
  // A refused change must not leave the user signed in by way of the reset code.
  expect(await hosted.currentUser()).toBeUndefined()
  expect((await reset("Chantier-2026")).error).toBeNull()
  expect((await hosted.signInPassword(EMAIL, "Chantier-2026")).error).toBeNull()
})

test("a user without a firm gets one, once", async () => {
  service.accounts.create({ email: EMAIL, password: "Chantier-2025" })
  await hosted.signInPassword(EMAIL, "Chantier-2025")

  service.state.onboardingFailure = 503
  expect(await ensureTenantProvisioned(hosted, service.url)).toEqual({
    tenantId: null,
    error: "Service d’inscription momentanément indisponible. Réessayez dans un instant.",
  })
  service.state.onboardingFailure = undefined
  const first = await ensureTenantProvisioned(hosted, service.url)
  expect(first).toEqual({ tenantId: expect.any(String) as string, error: null })
  // By now the token names the firm, so this call answers from it without a request.
  expect(await ensureTenantProvisioned(hosted, service.url)).toEqual(first)
  // Two requests for three calls: the refused one and the one that created the firm.
  expect(service.requests.filter((request) => request === "POST /onboarding")).toHaveLength(2)
  // A newly opened page has no session to read a token from, so it gets no firm.
  expect((await ensureTenantProvisioned(openHostedPage(service))).tenantId).toBeNull()
})

// Just the first answer opens the page: 64 lower-case characters. One character fewer, upper case
// or no answer at all opens nothing.
test.each([
  ["a".repeat(64), true],
  ["a".repeat(63), false],
  ["A".repeat(64), false],
  [null, false],
])("the attribution request %s opens the page: %s", async (answer, opens) => {
  const open = vi.fn<(address: string) => void>()
  await openSignupAttribution({ callProcedure: async () => answer }, open, "https://orvel.example/origine")
  // The request travels in the fragment, after `#`, which a browser does not send to the server.
  expect(open.mock.calls).toEqual(opens ? [[`https://orvel.example/origine#request=${answer}`]] : [])
})
