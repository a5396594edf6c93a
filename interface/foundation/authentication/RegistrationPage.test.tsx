// @vitest-environment happy-dom
import { cleanup, screen, waitFor } from "@testing-library/react"
import userEvent from "@testing-library/user-event"
import { afterEach, expect, test, vi } from "vitest"
import { openHostedPage } from "#tests/stand-ins/identity/hostedPage.ts"
import { startIdentityService } from "#tests/stand-ins/identity/identityService.ts"
import { hostedAuthModule } from "../access/hostedAuth.ts"
import RegisterPage from "./RegistrationPage.tsx"
import type { SignInService } from "./signInService.ts"
import { renderPage, signInServiceWith } from "./testing/renderPage.tsx"

afterEach(() => {
  cleanup()
  // Gives hostedAuthModule its own hostedAuthClient back after the test that replaces it.
  vi.restoreAllMocks()
})

/**
 * Renders the page over a service whose register gives the chosen answer, fills in the form by
 * keyboard alone and checks what was sent. The tests then look at what the page does with that
 * answer.
 */
async function register(answer: Awaited<ReturnType<SignInService["register"]>>) {
  const sent = vi.fn<SignInService["register"]>(async () => answer)
  const page = await renderPage("/register", <RegisterPage />, {
    service: signInServiceWith({ register: sent }),
  })
  await screen.findByLabelText("E-mail")
  // Typing starts in the e-mail field because it takes the focus by itself. The blanks and
  // capitals show that the address is sent trimmed and in lower case; two Tabs lead from the
  // password to its confirmation.
  await userEvent.keyboard(" Nadia@Atelier.example {Tab}Chantier-2025{Tab}{Tab}Chantier-2025{Enter}")
  await waitFor(() => expect(sent).toHaveBeenCalled())
  expect(sent).toHaveBeenCalledWith({ email: "nadia@atelier.example", password: "Chantier-2025" })
  return page
}

// The first code has a text of its own, which wins over the service's message; the second has
// none, so the message is shown as it came.
test.each([
  ["invalidCredentials", "Cet e-mail est déjà enregistré"],
  ["unknown", "Le service est fermé."],
] as const)("a refusal %s reads %s", async (code, text) => {
  await register({ success: false, code, message: "Le service est fermé." })
  expect((await screen.findByRole("alert")).textContent).toBe(text)
})

test("the code received by e-mail confirms the address and leads to the sign-in page", async () => {
  const service = await startIdentityService()
  const hosted = openHostedPage(service)
  await hosted.signUpPassword("nadia@atelier.example", "Chantier-2025")
  vi.spyOn(hostedAuthModule, "hostedAuthClient").mockImplementation(hosted.hostedAuthClient)

  const { location } = await register({ success: true, emailVerified: false })
  await screen.findByLabelText("Code de confirmation")
  // Enter without a code has to be refused before the real one is typed.
  await userEvent.keyboard("{Enter}")
  expect((await screen.findByRole("alert")).textContent).toBe("Saisissez le code reçu par email.")
  await userEvent.keyboard(`${service.accounts.codeSentTo("nadia@atelier.example").digits}{Enter}`)
  await waitFor(() => expect(location().pathname).toBe("/login"))
  expect(location().state).toEqual({ registeredEmail: "nadia@atelier.example", emailVerified: true })
  await service.stop()
})
