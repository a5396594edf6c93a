// @vitest-environment happy-dom
import { cleanup, render, screen } from "@testing-library/react"
import userEvent from "@testing-library/user-event"
import { afterEach, expect, test, vi } from "vitest"
import { FinancialPageContext } from "./financialPageContext.ts"
import { FinancialTable, type FinancialTableProps } from "./FinancialTable.tsx"
import { MenuButton } from "./MenuButton.tsx"

afterEach(cleanup)

/**
 * Shared by the rows of all tests and not cleared between them; its count of one holds because a
 * single test chooses a menu item.
 */
const choose = vi.fn()
/**
 * Each row holds a field and a menu besides its plain text, so that a press on the row can be told
 * from a press on its controls.
 */
const rows = ["a", "b"].map((id) => ({
  id,
  cells: (
    <td>
      Lot {id} <input aria-label={`Note ${id}`} />
      <MenuButton libelle={`Gestes ${id}`} items={[false, { l: `Voir ${id}`, faire: choose }]} />
    </td>
  ),
  detail: <p>Détail de {id}</p>,
}))

/**
 * The given props are spread last and so replace the defaults, as `rows: []` does in the last
 * test. The returned mock only records calls: the open row stays what `ouvert` says.
 */
function show(props: Partial<FinancialTableProps>, onFinancialPage = false) {
  const basculer = vi.fn()
  render(
    <FinancialPageContext value={onFinancialPage}>
      <FinancialTable heads={["Lot"]} rows={rows} basculer={basculer} {...props} />
    </FinancialPageContext>,
  )
  return basculer
}

test("the detail stands under its row, or beside the table on the financial page", () => {
  show({ ouvert: "b" })
  // The open row is found by its `aria-expanded`, and must come directly before the `tr` that
  // holds the detail.
  expect(screen.getByText("Détail de b").closest("tr")!.previousElementSibling).toBe(
    screen.getByRole("row", { expanded: true }),
  )
  // Without this, the first table would stay in the document beside the second one.
  cleanup()

  const basculer = show({ ouvert: "b" }, true)
  const panel = screen.getByRole("complementary", { name: "Détail de la ligne sélectionnée" })
  expect(panel.textContent).toContain("Détail de b")
  screen.getByRole("button", { name: "Fermer le détail" }).click()
  expect(basculer).toHaveBeenCalledWith("b")
})

// The last case opens "c", an id that neither row bears.
test.each<[string, Partial<FinancialTableProps>, boolean]>([
  ["a static table", { ouvert: "b", statique: true }, false],
  ["a static table of the financial page", { ouvert: "b", statique: true }, true],
  ["a row that the filters took away", { ouvert: "c" }, true],
])("no detail for %s", (_case, props, onFinancialPage) => {
  show(props, onFinancialPage)
  expect(screen.queryByText(/^Détail/)).toBeNull()
  // The head and the two data rows; a detail drawn under its row would make four.
  expect(screen.getAllByRole("row")).toHaveLength(3)
})

test("a row answers clicks and keys of its own, not those of its controls", async () => {
  const user = userEvent.setup()
  const basculer = show({})
  await user.click(screen.getByText(/Lot a/))
  // Index 0 is the head row, so index 2 is row "b".
  screen.getAllByRole("row")[2]!.focus()
  // Two keys, Enter then Space: each one toggles "b", hence its two calls after the click on "a".
  await user.keyboard("{Enter} ")
  expect(basculer.mock.calls).toEqual([["a"], ["b"], ["b"]])

  // `type` clicks the field before it types, so this tries a click, letters, spaces and Enter
  // inside a control. The count must stay at the three calls made above.
  await user.type(screen.getByLabelText("Note a"), "vu ce matin{Enter}")
  await user.click(screen.getByText("Gestes a"))
  await user.click(screen.getByText("Voir a"))
  expect(basculer).toHaveBeenCalledTimes(3)
  expect(choose).toHaveBeenCalledTimes(1)
  expect(screen.queryByRole("menu")).toBeNull()
})

test("without rows there is only a text", () => {
  // With no table to bear it, the test id goes to the wrapper around the text.
  show({ rows: [], testid: "avenants" })
  expect(screen.getByTestId("avenants").textContent).toBe("Aucune ligne ne correspond à ces filtres.")
  expect(screen.queryByRole("table")).toBeNull()
})
