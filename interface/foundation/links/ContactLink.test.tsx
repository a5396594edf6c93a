// @vitest-environment happy-dom
import { fireEvent, render, screen } from "@testing-library/react"
import { expect, test, vi } from "vitest"

vi.stubEnv("ORVEL_SUPPORT_CHAT_URL", "https://chat.test/33100000000")
vi.stubEnv("ORVEL_SUPPORT_PHONE", "01 00 00 00 00")
/**
 * The support texts are read once, when their module is evaluated, so the import has to wait for
 * the stubs; a static import would run before them.
 */
const { ContactLink } = await import("./ContactLink.tsx")

test("the contact opens outside with a first sentence; refused, its number is given", async () => {
  // With `noopener` a browser returns null even when the window opens, so null must not count as a
  // refusal.
  const open = vi.spyOn(window, "open").mockReturnValueOnce(null)
  render(<ContactLink collapsed={false} />)
  fireEvent.click(screen.getByRole("link"))
  expect(open.mock.calls[0]![0]).toBe(
    "https://chat.test/33100000000?text=Bonjour%2C+je+vous+contacte+depuis+Orvel.",
  )
  open.mockImplementationOnce(() => {
    throw new Error("refusé")
  })
  fireEvent.click(screen.getByRole("link"))
  // The toasts are fetched only now.
  expect(await screen.findByText(/01 00 00 00 00/)).toBeTruthy()
})
