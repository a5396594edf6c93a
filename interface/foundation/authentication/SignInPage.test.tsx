// @vitest-environment happy-dom
import { cleanup, screen, waitFor } from "@testing-library/react"
import userEvent from "@testing-library/user-event"
import { afterEach, expect, test, vi } from "vitest"
import { hostedAuthModule } from "../access/hostedAuth.ts"
import { signalSessionExpired } from "../access/sessionExpiry.ts"
import type { SignInService } from "./signInService.ts"
import LoginPage from "./SignInPage.tsx"
import { renderPage, signInServiceWith } from "./testing/renderPage.tsx"

const CAMILLE = { id: "1", username: "", email: "", approved: true, admin: false, emailVerified: true }

// The page reads the remembered address from browser storage when it mounts, so storage left by
// one test would prefill the next one.
afterEach(() => {
  cleanup()
  localStorage.clear()
  sessionStorage.clear()
  vi.restoreAllMocks()
})

/** The simulated Enter key knows only the buttons inside the form. */
const signIn = () => userEvent.click(screen.getByRole("button", { name: "Se connecter" }))

/**
 * Opens the page with the given login and navigation state. It waits for the e-mail field, since
 * the page shows only a spinner while the session is being checked.
 */
async function open(login: SignInService["login"], state?: unknown) {
  const page = await renderPage("/login", <LoginPage />, { service: signInServiceWith({ login }), state })
  return { ...page, email: await screen.findByLabelText<HTMLInputElement>("E-mail") }
}

test("a sign-in sends the trimmed address, remembers it when asked, and forgets it when not", async () => {
  const login = vi.fn<SignInService["login"]>(async () => ({ success: true, user: CAMILLE }))
  const user = userEvent.setup()
  const first = await open(login)
  // The keyboard input that follows goes to the focused element, so it relies on this.
  expect(document.activeElement).toBe(first.email)
  // The leading and trailing blanks must be gone from the username that login receives.
  await user.keyboard(" camille@atelier.example {Tab}Chantier-2025")
  await user.click(screen.getByText("Se souvenir de moi"))
  await signIn()
  await waitFor(() => expect(first.location().pathname).toBe("/guid"))
  expect(login).toHaveBeenCalledWith({
    username: "camille@atelier.example",
    password: "Chantier-2025",
    remember: true,
  })
  // The address is remembered, but neither it nor the password may be readable in local storage.
  expect(JSON.stringify({ ...localStorage })).not.toMatch(/camille@|Chantier/)
  // Unmounts the page but leaves storage alone, so the next one opens as a later visit would.
  cleanup()

  const second = await open(login)
  expect(second.email.value).toBe("camille@atelier.example")
  // The box starts ticked because an address was remembered, so this click unticks it and the
  // sign-in then forgets the address.
  await user.click(screen.getByText("Se souvenir de moi"))
  await user.type(screen.getByLabelText("Mot de passe"), "Chantier-2025")
  await signIn()
  await waitFor(() => expect(second.location().pathname).toBe("/guid"))
  cleanup()
  expect((await open(login)).email.value).toBe("")
})

test("blanks send nothing; a refusal is said and leaves the address", async () => {
  const login = vi.fn<SignInService["login"]>(async () => ({
    success: false,
    message: "Invalid",
    code: "tooManyAttempts",
  }))
  const user = userEvent.setup()
  const { email } = await open(login)
  // Three blanks trim to nothing and count as an empty address.
  await user.keyboard("   ")
  await signIn()
  expect(screen.getByRole("alert").textContent).toBe("Veuillez saisir votre e-mail et votre mot de passe")
  expect(login).not.toHaveBeenCalled()

  // Typing goes to the e-mail field because the refusal moved the focus there. The three blanks
  // are still in it, which is why the last check asks for the address within the value and not for
  // equality.
  await user.keyboard("camille@atelier.example{Tab}x")
  await signIn()
  await screen.findByText("Trop de tentatives, veuillez réessayer plus tard")
  expect(email.value).toContain("camille@atelier.example")
})

test("an expired session is told once", async () => {
  // The notice has to exist before the page mounts, because it is taken while the first message is
  // being worked out.
  signalSessionExpired()
  await open(async () => ({ success: true, user: CAMILLE }))
  expect(screen.getByRole("alert").textContent).toMatch(/^Votre session a expiré/)
  cleanup()
  // The first page has used up the notice, so a second mount finds none.
  await open(async () => ({ success: true, user: CAMILLE }))
  expect(screen.queryByRole("alert")).toBeNull()
})

test("coming from the registration the address is there, and a reload does not tell it again", async () => {
  const state = { registeredEmail: "nadia@atelier.example", emailVerified: false }
  const { email, location } = await open(async () => ({ success: true, user: CAMILLE }), state)
  expect(email.value).toBe("nadia@atelier.example")
  expect(screen.getByRole("status").textContent).toMatch(/^Compte créé ! Vérifiez votre boîte mail/)
  // The page replaces its own history entry with one that has no state; the message, already built
  // by then, remains on screen.
  await waitFor(() => expect(location().state).toBeNull())
})

test("a new password needs the address, a code and eight characters before anything is sent", async () => {
  // Answering without an error lets the panel go on to the code and new password fields without a
  // real request.
  const send = vi.spyOn(hostedAuthModule, "sendPasswordReset").mockResolvedValue({ error: null })
  const client = vi.spyOn(hostedAuthModule, "hostedAuthClient")
  const user = userEvent.setup()
  const { email } = await open(async () => ({ success: true, user: CAMILLE }))
  await user.click(screen.getByRole("button", { name: "Mot de passe oublié ?" }))
  await user.click(screen.getByRole("button", { name: "M’envoyer un code" }))
  expect(screen.getByRole("alert").textContent).toBe("Saisissez d’abord votre email ci-dessus.")
  expect(send).not.toHaveBeenCalled()

  await user.type(email, "camille@atelier.example")
  await user.click(screen.getByRole("button", { name: "M’envoyer un code" }))
  await user.type(await screen.findByLabelText("Code ou lien de réinitialisation"), "123456")
  // Seven characters, one short of the minimum, so the refusal must come before the hosted client
  // is asked for.
  await user.type(screen.getByLabelText("Nouveau mot de passe"), "1234567{Enter}")
  expect(screen.getByRole("alert").textContent).toBe(
    "Le nouveau mot de passe doit faire au moins 8 caractères.",
  )
  expect(client).not.toHaveBeenCalled()
})
