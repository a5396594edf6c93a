// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react"
import userEvent from "@testing-library/user-event"
import { afterEach, expect, test, vi } from "vitest"
import { EditPanel, type EditPanelProps } from "./EditPanel.tsx"
import { NumberField } from "./fields.tsx"
import { useFieldState } from "./useFieldState.ts"

// Without this, forms of earlier tests would stay in the page and the queries by role would find
// several buttons.
afterEach(cleanup)

/**
 * `props` is spread last, so a test can override the title or the validity. By default the form is
 * valid while the rate is not empty.
 */
function Form(props: Partial<EditPanelProps> & Pick<EditPanelProps, "envoyer" | "fermer">) {
  const { e, lien, estModifie } = useFieldState({ taux: 12.5, note: null })
  return (
    <EditPanel titre="Marché" valide={e.taux !== ""} {...props}>
      <NumberField label="Taux" lien={lien("taux")} />
      <output>{estModifie("taux") ? "modifié" : "tel quel"}</output>
    </EditPanel>
  )
}

const button = (name: string) => screen.getByRole<HTMLButtonElement>("button", { name })
const field = () => screen.getByLabelText<HTMLInputElement>("Taux")

test("nothing answers during a save; refused, it leaves the form as typed", async () => {
  const user = userEvent.setup()
  // Promises settled by hand let the test look at the panel while a save is pending.
  const answers = [Promise.withResolvers<boolean>(), Promise.withResolvers<boolean>()]
  const fermer = vi.fn()
  // The spy counts a call before running it, so the first call finds a length of 1 and takes
  // answer 0.
  const envoyer = vi.fn(() => answers[envoyer.mock.calls.length - 1]!.promise)
  render(<Form envoyer={envoyer} retirer={envoyer} fermer={fermer} />)
  await user.type(field(), "5")
  await user.click(button("Enregistrer"))

  // The test id proves that the save button itself changed its text.
  expect(button("Enregistrement…")).toBe(screen.getByTestId("financier-enregistrer"))
  expect(screen.getAllByRole<HTMLButtonElement>("button").every(({ disabled }) => disabled)).toBe(true)
  // Two ways of closing the window, Escape and a click around the dialog, must both be ignored.
  fireEvent.keyDown(document.body, { key: "Escape" })
  await user.click(screen.getByRole("dialog").parentElement!)
  expect(screen.queryByRole("alert")).toBeNull()
  expect(fermer).not.toHaveBeenCalled()

  await act(async () => answers[0]!.resolve(false))
  // The typed 5 was added to 12.5 and survives the refusal.
  expect(field().value).toBe("12.55")
  await user.click(button("Enregistrer"))
  await act(async () => answers[1]!.resolve(true))
  expect(fermer).toHaveBeenCalledTimes(1)
})

test("a save that breaks says so and can be tried again", async () => {
  const fermer = vi.fn()
  render(<Form envoyer={() => Promise.reject(new Error("ECONNRESET"))} fermer={fermer} />)
  await userEvent.click(button("Enregistrer"))
  expect(screen.getByRole("alert").textContent).toMatch(/^Impossible de garder ces changements/)
  expect(button("Enregistrer").disabled).toBe(false)
  expect(fermer).not.toHaveBeenCalled()
})

test("a deletion takes two steps", async () => {
  const user = userEvent.setup()
  const retirer = vi.fn(async () => true)
  const fermer = vi.fn()
  // One spy serves as save and deletion, so the single call counted at the end also rules out a
  // save.
  render(<Form integree envoyer={retirer} retirer={retirer} fermer={fermer} />)
  await user.click(screen.getByText("Retrait"))
  await user.click(button("Supprimer"))
  // Focus falls on the harmless choice, so a hasty Enter deletes nothing.
  expect(document.activeElement).toBe(button("Garder"))
  await user.click(button("Garder"))
  // « Garder » went back to the first step, hence this second click.
  await user.click(button("Supprimer"))
  expect(retirer).not.toHaveBeenCalled()
  await user.click(button("Confirmer la suppression"))
  expect([retirer.mock.calls.length, fermer.mock.calls.length]).toEqual([1, 1])
})

test("a field tells whether its text was changed, and an invalid form is not sent", async () => {
  render(<Form envoyer={vi.fn()} fermer={vi.fn()} />)
  expect(screen.getByText("tel quel")).toBeDefined()
  // An empty rate differs from 12.5 and makes the form invalid, so one action covers both checks.
  await userEvent.clear(field())
  expect(screen.getByText("modifié")).toBeDefined()
  expect(button("Enregistrer").disabled).toBe(true)
})
