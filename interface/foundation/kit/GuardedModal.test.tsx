// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/react"
import userEvent from "@testing-library/user-event"
import { afterEach, expect, test, vi } from "vitest"
import { GuardedModal } from "./GuardedModal.tsx"

afterEach(cleanup)

const QUESTION = "fenetre-confirmer-fermeture"

/**
 * One field holds text from the start and the other is a date, so that typed text can be told from
 * other changes.
 */
function open() {
  const close = vi.fn()
  render(
    <GuardedModal titre="Note" onFermer={close}>
      <input aria-label="Titre" defaultValue="Visite" />
      <input aria-label="Jour" type="date" />
    </GuardedModal>,
  )
  return { close, user: userEvent.setup() }
}

test("typed text is asked about once", async () => {
  const { close, user } = open()
  await user.type(screen.getByLabelText("Titre"), " du lundi")
  await user.keyboard("{Escape}")
  expect(close).not.toHaveBeenCalled()
  expect(document.activeElement?.textContent).toBe("Continuer la saisie")

  // Typing again withdraws the question, so the next Escape has to ask anew.
  await user.type(screen.getByLabelText("Titre"), "!")
  expect(screen.queryByTestId(QUESTION)).toBeNull()
  // The first Escape brings the question back and the second, pressed while it stands, closes: one
  // call in all.
  await user.keyboard("{Escape}{Escape}")
  expect(close).toHaveBeenCalledTimes(1)
})

test("a window where no text would be lost closes at once", async () => {
  const { close, user } = open()
  // The added letter is erased again, which leaves "Visite" as it was at first; the date set next
  // does not count as typed text.
  await user.type(screen.getByLabelText("Titre"), "s{Backspace}")
  fireEvent.input(screen.getByLabelText("Jour"), { target: { value: "2025-03-07" } })
  // The dialog's parent is the backdrop, and a press there asks for closing just as Escape does.
  await user.click(screen.getByRole("dialog").parentElement!)
  expect(close).toHaveBeenCalledTimes(1)
})

test("Escape closes the upper of two windows, and nothing when it was meant for something else", async () => {
  const [below, above] = [vi.fn(), vi.fn()]
  const { rerender } = render(<GuardedModal titre="Dessous" onFermer={below} />)
  // The second window is added by a later rendering, so it opens over one that already stands.
  rerender(
    <>
      <GuardedModal titre="Dessous" onFermer={below} />
      <GuardedModal titre="Dessus" onFermer={above} />
    </>,
  )
  // Cancelled before it is dispatched, as if another listener had used the key. `cancelable` is
  // needed, or `preventDefault` would have no effect.
  const handled = new KeyboardEvent("keydown", { key: "Escape", bubbles: true, cancelable: true })
  handled.preventDefault()
  document.body.dispatchEvent(handled)
  // An Escape pressed during an input method's composition belongs to that composition, not to the
  // window.
  fireEvent.keyDown(document.body, { key: "Escape", isComposing: true })
  expect(above).not.toHaveBeenCalled()
  fireEvent.keyDown(document.body, { key: "Escape" })
  expect([below.mock.calls.length, above.mock.calls.length]).toEqual([0, 1])
})
