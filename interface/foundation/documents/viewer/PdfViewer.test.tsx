// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react"
import { afterEach, expect, test, vi } from "vitest"
import type { OrvelDesktop } from "#common/desktop/orvelDesktop.ts"
import { PdfViewer } from "./PdfViewer.tsx"
import { SAVE_FAILED_MESSAGE, type ViewerDocument } from "./savePdf.ts"

// The desktop bridge is set on the window by the first test, and must not reach the next ones.
afterEach(() => {
  cleanup()
  delete window.orvelDesktop
})

/**
 * Shared by all the tests here, so a test that counts calls has to clear the mock first.
 */
const fermer = vi.fn()
const dire = vi.fn()

function open(charger: () => Promise<ViewerDocument>, integree = false) {
  render(
    <PdfViewer titre="Certificat n°9" charger={charger} fermer={fermer} integree={integree} c={{ dire }} />,
  )
}
const save = () => screen.getByText<HTMLButtonElement>("Télécharger le PDF")

test("the document is prepared once, then saved where the user chooses", async () => {
  const { promise, resolve } = Promise.withResolvers<ViewerDocument>()
  const charger = vi.fn(() => promise)
  open(charger)
  // Twice, because the header and the body both show the waiting message.
  expect(screen.getAllByText("Préparation du PDF…")).toHaveLength(2)
  expect(save().disabled).toBe(true)
  await act(async () =>
    resolve({ blob: new Blob(["texte"]), nom: "certificat.txt", contenu: "2 pages · signé" }),
  )
  expect(screen.getByText("2 pages · signé")).toBeDefined()

  const saveFile = vi.fn<OrvelDesktop["saveFile"]>()
  window.orvelDesktop = { saveFile } as unknown as OrvelDesktop
  // One outcome for each click: saved at a path, given up by the user, then failed.
  const outcomes = [
    async () => "/chantier/certificat.txt",
    async () => null,
    () => Promise.reject(new Error("ENOSPC")),
  ]
  for (const outcome of outcomes) {
    saveFile.mockImplementationOnce(outcome)
    await act(async () => save().click())
  }
  // Three saves but two notices: giving up says nothing. The wait is needed because the button
  // does not hand back the promise of its save.
  await vi.waitFor(() =>
    expect(dire.mock.calls).toEqual([["PDF enregistré : /chantier/certificat.txt"], [SAVE_FAILED_MESSAGE]]),
  )
  expect(saveFile).toHaveBeenCalledWith(expect.objectContaining({ dialogTitle: "Enregistrer le PDF" }))
  // The three saves reuse the document that was loaded when the viewer opened.
  expect(charger).toHaveBeenCalledOnce()
})

test.each([
  { integree: false, role: "dialog", closings: 1 },
  { integree: true, role: "region", closings: 0 },
])(
  "Escape closes the window, not what is drawn in its place ($role)",
  async ({ integree, role, closings }) => {
    // The count must start from zero for each case, as the first one closes the window.
    fermer.mockClear()
    // The failed loading also covers the error message and the button, which stays disabled
    // without a document.
    open(() => Promise.reject(new Error("500")), integree)
    expect((await screen.findByRole("alert")).textContent).toBe(
      "Le PDF n’a pas pu être ouvert. Réessayez dans un instant.",
    )
    expect(screen.getByRole(role, { name: "Certificat n°9" }).dataset.lectureOk).toBe("consultation")
    expect(save().disabled).toBe(true)
    // Sent to the body and not to the viewer: the window must close wherever the focus is.
    fireEvent.keyDown(document.body, { key: "Escape" })
    expect(fermer).toHaveBeenCalledTimes(closings)
  },
)
