/*
 * Mounts one page for a test inside the authentication provider and a router held in memory. The
 * test replaces the service members it cares about, acts on the rendered page, then reads the
 * location to learn where the page went.
 */
import { render, type RenderResult } from "@testing-library/react"
import type { ReactElement } from "react"
import { createMemoryRouter, RouterProvider, type Location } from "react-router"
import { startLanguage } from "#interface/texts/language.ts"
import { AuthProvider } from "../AuthProvider.tsx"
import type { SignInService } from "../signInService.ts"

/** Nobody is signed in, and every request is refused unless the test says otherwise. */
export function signInServiceWith(members: Partial<SignInService> = {}): SignInService {
  const refused = { success: false as const, message: "Refusé.", code: "unknown" as const }
  // The given members are spread last and win over the defaults: a test that passes only login
  // keeps the refusals of the others.
  return {
    currentUser: async () => null,
    login: async () => refused,
    register: async () => refused,
    resendVerification: async () => refused,
    logout: async () => undefined,
    deleteAccount: async () => refused,
    ...members,
  }
}

/** Shows one page at its route, in French; every other route is blank. */
export async function renderPage(
  path: string,
  page: ReactElement,
  { service = signInServiceWith(), state }: { service?: SignInService; state?: unknown } = {},
): Promise<RenderResult & { location(): Location }> {
  startLanguage()
  // The state travels with the first entry, as if another page had navigated here with it. The
  // catch-all route lets the page leave for any address without an error.
  const router = createMemoryRouter(
    [
      { path, element: page },
      { path: "*", element: null },
    ],
    { initialEntries: [{ pathname: path, state }] },
  )
  const rendered = render(
    <AuthProvider service={service}>
      <RouterProvider router={router} />
    </AuthProvider>,
  )
  // A function, because the router replaces its state at each navigation; a value read here would
  // stay at the first route.
  return { ...rendered, location: () => router.state.location }
}
