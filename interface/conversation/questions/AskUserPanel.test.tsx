// @vitest-environment happy-dom
import { cleanup, render, screen, waitFor } from "@testing-library/react"
import userEvent from "@testing-library/user-event"
import { afterEach, expect, test, vi } from "vitest"
import { AskUserPanel } from "./AskUserPanel.tsx"

/**
 * The first question pairs an option whose value differs from its label with one where both are
 * equal; the second has no options, so its text field shows from the start.
 */
const questions = [
  {
    id: "lot",
    text: "Quel lot ?",
    options: [
      { label: "Toiture", value: "03" },
      { label: "Menuiseries", value: "Menuiseries" },
    ],
  },
  { id: "delai", text: "Pour quand ?", options: [] },
]

afterEach(cleanup)

const confirm = () => screen.getByRole<HTMLButtonElement>("button")

test("every question has its answer, and the message tells what each choice stands for", async () => {
  const onAnswer = vi.fn(async () => {})
  render(<AskUserPanel questions={questions} busy={false} onAnswer={onAnswer} />)
  const user = userEvent.setup()
  await user.click(screen.getByLabelText("Toiture"))
  // The second answer is still empty, which keeps the button disabled.
  expect(confirm().disabled).toBe(true)
  await user.type(screen.getByLabelText("Pour quand ? — réponse libre"), " jeudi ")
  await user.click(confirm())
  expect(onAnswer).toHaveBeenCalledWith("Quel lot ?\nToiture (03)\n\nPour quand ?\njeudi")
})

test("an answer that could not be sent is still there, and is sent once at a time", async () => {
  // Replaced at each call of onAnswer by what rejects its promise, so the test decides when
  // sending fails.
  let fail = (): void => {}
  const onAnswer = vi.fn(() => new Promise<void>((_, reject) => (fail = () => reject(new Error("réseau")))))
  render(<AskUserPanel questions={questions.slice(0, 1)} busy={false} onAnswer={onAnswer} />)
  const user = userEvent.setup()
  await user.click(screen.getByLabelText("Autre…"))
  expect(confirm().disabled).toBe(true)
  const other = screen.getByLabelText<HTMLTextAreaElement>("Quel lot ? — réponse libre")
  await user.type(other, "Le lot 5")
  const form = other.form!
  form.requestSubmit()
  // Without a submitter, requestSubmit does not depend on the button, so this second submit
  // reaches the panel and is dropped there by its sending ref.
  form.requestSubmit()
  expect(onAnswer.mock.calls).toEqual([["Quel lot ?\nLe lot 5"]])
  fail()
  await waitFor(() => screen.getByRole("alert"))
  expect(other.value).toBe("Le lot 5")
  // The failure has reset the sending flag, so the same text can go out again.
  await user.click(confirm())
  expect(onAnswer).toHaveBeenCalledTimes(2)
})
