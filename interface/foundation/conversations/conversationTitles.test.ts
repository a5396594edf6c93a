/*
 * Checks which titles count as placeholders, and how polling replaces such a title with the
 * backend's. The pause and the server are fakes, so no real time passes.
 */
import { expect, test, vi } from "vitest"
import { isPlaceholderTitle } from "./conversationNames.ts"
import { pollServerTitle } from "./pollServerTitle.ts"

test.each([
  ["", true],
  [" Brisal ", true],
  ["Discussion — lot 4", true],
  ["Conversation avec l’OPC", true],
  ["Nouvelle discussion", false],
  ["Réserves du lot 4", false],
])("« %s » says nothing of the conversation: %s", (title, placeholder) => {
  expect(isPlaceholderTitle(title)).toBe(placeholder)
})

test("the backend's title is looked for twice, past a failure, and never over the user's own", async () => {
  const renommer = vi.fn()
  const attendre = vi.fn(async () => {})
  // The first read rejects and later ones give " Lot 4 ", so the first poll needs both pauses
  // before it answers the trimmed title.
  const server = vi
    .fn<() => Promise<string>>()
    .mockRejectedValueOnce(new Error())
    .mockResolvedValue(" Lot 4 ")
  const poll = (name: string) =>
    pollServerTitle({ lireNomLocal: () => name, lireTitreServeur: server, renommer, attendre })

  expect(await poll("Brisal")).toBe("Lot 4")
  expect(attendre.mock.calls).toEqual([[2_000], [8_000]])
  // A name that is no placeholder ends the poll after its first pause, before the server is asked.
  expect(await poll("Mes réserves")).toBeNull()
  expect(renommer.mock.calls).toEqual([["Lot 4"]])
})
