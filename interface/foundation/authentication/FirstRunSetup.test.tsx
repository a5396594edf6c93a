// @vitest-environment happy-dom
import { cleanup, screen, waitFor } from "@testing-library/react"
import userEvent from "@testing-library/user-event"
import { afterEach, beforeEach, expect, test, vi } from "vitest"
import { readWorkingFolders, setWorkingFolders } from "../conversations/workingFolders.ts"
import FirstRunSetup from "./FirstRunSetup.tsx"
import { isSetupCompleted } from "./firstRun/setupMark.ts"
import { renderPage, signInServiceWith } from "./testing/renderPage.tsx"

const USER = { id: "camille", username: "", email: "", approved: true, admin: false, emailVerified: true }

/**
 * Answers the reads other than that of the firm; null makes them fail with a 500.
 */
let profile: object
let firm: object | null
/**
 * When set, each PUT is refused with a 422 carrying this body; a POST still succeeds.
 */
let refusal: object | null
/** Method, path and body of each write. */
let writes: unknown[][]

beforeEach(() => {
  profile = { name: "Camille Roux", fonction: "" }
  firm = { raisonSociale: "Atelier Roux", adresse: "", ville: "", peutModifier: true }
  refusal = null
  writes = []
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    const path = new URL(address).pathname
    // A request that names a method counts as a write and must carry a JSON body. One without a
    // method is a read.
    if (init?.method) {
      writes.push([init.method, path, JSON.parse(init.body as string)])
      return refusal && init.method === "PUT" ? Response.json(refusal, { status: 422 }) : Response.json({})
    }
    const answer = path === "/api/org/cabinet" ? firm : profile
    return answer ? Response.json(answer) : Response.json({}, { status: 500 })
  })
})
afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
  localStorage.clear()
  // The first test installs the desktop bridge; left in place, it would make the later tests run
  // as if in the desktop application.
  delete window.orvelDesktop
})

/**
 * Walks from the welcome step to the identity step, passing the folder and the terms on the way,
 * so each test starts where the form is about to appear.
 */
async function openAtIdentity() {
  const page = await renderPage("/demarrage", <FirstRunSetup />, {
    service: signInServiceWith({ currentUser: async () => USER }),
  })
  const user = userEvent.setup()
  await user.click(await screen.findByText("Commencer la configuration →"))
  // Queried without failing when absent, because the tests without a desktop bridge go through
  // this step too.
  const choose = screen.queryByText("Choisir un dossier")
  if (choose) await user.click(choose)
  await user.click(screen.getByText("Suivant →"))
  // The text may sit in an element inside the button, and `disabled` exists on the button itself.
  const next = screen.getByText<HTMLElement>("Suivant →").closest("button")!
  // The terms must be accepted before going on; checking it here covers the rule in each test.
  expect(next.disabled).toBe(true)
  await user.click(screen.getByText(/^J'ai lu et j'accepte/))
  await user.click(next)
  return { ...page, user }
}

test("the setup ends on the projects, with the terms accepted, the folder chosen and only what was filled saved", async () => {
  window.orvelDesktop = { selectFolder: async () => "/chantiers" } as unknown as typeof window.orvelDesktop
  const { user, location } = await openAtIdentity()
  const name = await screen.findByLabelText<HTMLInputElement>("Nom et prénom")
  expect(name.value).toBe("Camille Roux")
  // Emptied on purpose: the name must then be missing from the profile's PUT, rather than sent as
  // an empty text.
  await user.clear(name)
  await user.type(screen.getByLabelText("Fonction"), "Architecte")
  await user.click(screen.getByTestId("demarrage-identite-enregistrer"))
  await waitFor(() => expect(location().pathname).toBe("/projets"))

  // The order counts as well: profile, firm, then terms. The firm's empty address and city are
  // left out, and so is `peutModifier`, which was read but is not an entry of the form.
  expect(writes).toEqual([
    ["PUT", "/api/moex/profile", { fonction: "Architecte" }],
    ["PUT", "/api/org/cabinet", { raisonSociale: "Atelier Roux" }],
    ["POST", "/api/user/cgu-accept", { version: expect.any(String) as string }],
  ])
  // The completion mark belongs to one user, so Nadia would still go through the setup on this
  // computer.
  expect([isSetupCompleted("camille"), isSetupCompleted("nadia")]).toEqual([true, false])
  expect(readWorkingFolders()).toEqual(["/chantiers"])
})

test("who may not edit the firm sees the signatory alone; a refusal keeps the step and the entries", async () => {
  firm = { raisonSociale: "Atelier Roux", peutModifier: false }
  // Two problems with `name` must give its label once, and a field the form does not know must add
  // nothing to the sentence.
  refusal = { details: [{ path: ["name"] }, { path: ["name"] }, { path: ["inconnu"] }] }
  const { user, location } = await openAtIdentity()
  await screen.findByLabelText("Nom et prénom")
  expect(screen.queryByLabelText("Raison sociale")).toBeNull()
  await user.click(screen.getByTestId("demarrage-identite-enregistrer"))
  expect((await screen.findByRole("alert")).textContent).toBe("À corriger : Nom et prénom.")
  expect([location().pathname, isSetupCompleted("camille")]).toEqual(["/demarrage", false])
  // The refused PUT of the profile is the sole write: the acceptance of the terms is not sent
  // after a failure.
  expect(writes).toHaveLength(1)
})

test("with the backend down, or in a browser, nothing keeps the user from finishing", async () => {
  // The stub answers null with a 500, which stands for the backend being down.
  profile = null as unknown as object
  // Chosen beforehand, to show that finishing without picking a folder does not erase the existing
  // choice.
  setWorkingFolders(["/déjà"])
  const { user, location } = await openAtIdentity()
  await screen.findByText(/^Impossible de joindre Orvel/)
  await user.click(screen.getByTestId("demarrage-identite-passer"))
  expect(location().pathname).toBe("/projets")
  expect(readWorkingFolders()).toEqual(["/déjà"])
})
