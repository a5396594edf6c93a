// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react"
import { afterEach, expect, test, vi } from "vitest"
import type { MesDroits } from "#common/rights/rights.ts"
import { authFetch } from "../access/authFetch.ts"
import { ModuleRightsScope } from "./ModuleRightsScope.tsx"
import { resetProjectRights } from "./projectRights.ts"
import { useProjectRights } from "./rightsScope.ts"

/**
 * Read at each request, so assigning it changes what the next reading of the rights receives.
 */
let rights: MesDroits
// Every request that gets this far is answered with status 200, so a 403 seen in a test was given
// before any request left.
vi.stubGlobal(
  "fetch",
  vi.fn(async () => Response.json({ mesDroits: rights })),
)
// Unmounting comes first, so that no mounted screen reacts to the reset.
afterEach(() => {
  cleanup()
  resetProjectRights()
})

const READING: MesDroits = {
  modules: { journal: "lecture" },
  permissions: ["DIFFUSER"],
  interne: true,
  archive: false,
}
const EDITING: MesDroits = { ...READING, modules: { journal: "edition" } }

/**
 * Shows the rights as one line of text, in the order `lectureSeule`, DIFFUSER, CHAT, `droitsLus`,
 * beside a button whose disabled state and label the test controls.
 */
function Diary({ isBusy = false, label = "Ajouter" }) {
  const { lectureSeule, peut, droitsLus } = useProjectRights()
  return (
    <>
      <output>{`${lectureSeule} ${peut("DIFFUSER")} ${peut("CHAT")} ${droitsLus}`}</output>
      <button disabled={isBusy}>{label}</button>
    </>
  )
}
const diary = (props = {}) => (
  <ModuleRightsScope module="journal" operationId="42">
    <Diary {...props} />
  </ModuleRightsScope>
)
const button = () => screen.getByRole<HTMLButtonElement>("button")
const rightsSeen = () => screen.getByText(/true|false/, { selector: "output" }).textContent
/**
 * Lets one timer turn pass, so that the mutation observer has handled the latest changes before
 * the test looks.
 */
const changesSeen = () => act(() => new Promise((resolve) => setTimeout(resolve)))

/**
 * The new answer must be in place before the reset, which makes the mounted scope read its rights
 * again.
 */
async function changeRightsTo(next: MesDroits): Promise<void> {
  rights = next
  act(resetProjectRights)
  await changesSeen()
}

test("a module that one may only read says so, and refuses its writes", async () => {
  rights = READING
  render(diary())
  // Until the rights are read nothing is refused: `peut` answers true even for CHAT, which READING
  // does not grant.
  expect(rightsSeen()).toBe("false true true false")
  expect(button().disabled).toBe(false)
  await waitFor(() => screen.getByTestId("zone-module-bandeau"))
  expect(rightsSeen()).toBe("true true false true")
  expect(button().disabled).toBe(true)
  // The method is in lower case on purpose: the refusal must not depend on its case.
  const refused = await authFetch("/api/operation/42/journal/notes", { method: "post" })
  expect([refused.status, (await refused.json()).code]).toEqual([403, "LECTURE_SEULE"])

  await changeRightsTo(EDITING)
  expect(screen.queryByTestId("zone-module-bandeau")).toBeNull()
  expect(button().disabled).toBe(false)
  // Leaving read-only runs the cleanup of the effect that held the module, so the same write now
  // gets through.
  expect((await authFetch("/api/operation/42/journal/notes", { method: "POST" })).status).toBe(200)
})

test("the screen goes on rendering its controls, and gets back what it last asked for", async () => {
  rights = READING
  const { rerender } = render(diary({ isBusy: true }))
  // The busy button is disabled from the start, so only the mark shows that the rights have been
  // applied.
  await waitFor(() => expect(button().hasAttribute("data-lecture-desactive")).toBe(true))

  // No longer busy: still forbidden, but enabled once allowed.
  rerender(diary({ isBusy: false }))
  await changesSeen()
  // Rendering it as no longer busy takes `disabled` away; the observer notes that as the screen's
  // wish and switches the button off again.
  expect(button().disabled).toBe(true)
  await changeRightsTo(EDITING)
  expect(button().disabled).toBe(false)

  // Busy again while forbidden: allowed, it stays as busy as it is.
  await changeRightsTo(READING)
  rerender(diary({ isBusy: true }))
  await changesSeen()
  await changeRightsTo(EDITING)
  // The last state the screen asked for was busy, and that is what the button is given back to.
  expect(button().disabled).toBe(true)
})

test("a control that appears or changes its label is judged anew", async () => {
  rights = READING
  const { rerender } = render(diary())
  await waitFor(() => expect(button().disabled).toBe(true))
  // The new label begins with « Voir », a gesture that only reads. The change happens inside the
  // button, so the observer has to climb from the changed node to the control around it.
  rerender(diary({ label: "Voir le détail" }))
  await changesSeen()
  expect(button().disabled).toBe(false)
})

test("a control without a disabled state of its own does nothing either", async () => {
  rights = READING
  // Hides the testing library's `act` within this test.
  const act = vi.fn()
  render(
    <ModuleRightsScope module="journal" operationId="42">
      <div role="button" tabIndex={0} onClick={act} onKeyDown={act}>
        <b>Ajouter</b>
      </div>
    </ModuleRightsScope>,
  )
  await waitFor(() => screen.getByTestId("zone-module-bandeau"))
  await changesSeen()
  // The click starts on the inner element. The zone's capturing listener finds the marked ancestor
  // and stops the event before it can bubble up to React's handlers.
  fireEvent.click(screen.getByText("Ajouter"))
  fireEvent.keyDown(screen.getByRole("button"), { key: "Enter" })
  expect(act).not.toHaveBeenCalled()
})
