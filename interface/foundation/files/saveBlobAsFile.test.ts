// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest"
import type { OrvelDesktop } from "#common/desktop/orvelDesktop.ts"
import { saveBlobAsFile } from "./saveBlobAsFile.ts"

// The first test installs a bridge on `window`; left there, it would send the browser test down
// the desktop path.
afterEach(() => {
  delete window.orvelDesktop
  vi.restoreAllMocks()
})

test("on the desktop, the user chooses the place", async () => {
  const saveFile = vi.fn<OrvelDesktop["saveFile"]>(async () => "/chantier/rapport.pdf")
  window.orvelDesktop = { saveFile } as unknown as OrvelDesktop
  expect(await saveBlobAsFile(new Blob(["é"]), "rapport.pdf", "application/pdf")).toBe(
    "/chantier/rapport.pdf",
  )
  // In UTF-8 "é" is the two bytes C3 A9, which base64 writes as `w6k=`. The title is the default
  // one, since the call gives none.
  expect(saveFile).toHaveBeenCalledWith({
    fileName: "rapport.pdf",
    base64Data: "w6k=",
    mimeType: "application/pdf",
    dialogTitle: "Enregistrer le rapport",
  })
  // A failed writing must reach the caller as a rejection: null would read as a user who gave up.
  saveFile.mockRejectedValue(new Error("disque plein"))
  await expect(saveBlobAsFile(new Blob(), "a", "b")).rejects.toThrow("disque plein")
})

test("in a browser, the file goes to its downloads", async () => {
  const clicked = vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(() => undefined)
  expect(await saveBlobAsFile(new Blob(["a"]), "rapport.pdf", "application/pdf")).toBeNull()
  // The link is not handed back by the function, so it is taken from the `this` of the stubbed
  // click.
  const link = clicked.mock.contexts[0] as HTMLAnchorElement
  expect([link.download, link.href.startsWith("blob:")]).toEqual(["rapport.pdf", true])
})
