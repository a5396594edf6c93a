// @vitest-environment happy-dom
import { render, waitFor } from "@testing-library/react"
import { MemoryRouter } from "react-router"
import { beforeEach, expect, test } from "vitest"
import { ConfigStorage } from "#interface/foundation/access/configStorage.ts"
import { useCustomStyles } from "./useCustomStyles.ts"

beforeEach(() => localStorage.clear())

/**
 * The hook needs a component to run in and, since it calls useLocation, a router around it.
 */
function Styled() {
  useCustomStyles()
  return null
}
const show = () => render(<Styled />, { wrapper: MemoryRouter })
const injected = () => document.getElementById("user-defined-custom-css")

test("the user's style stays after every other, and leaves with the frame", async () => {
  await ConfigStorage.set("customCss", "a { color: red; }")
  const { unmount } = show()
  await waitFor(() => expect(injected()!.textContent).toContain("color: red !important;"))
  // This style overtakes the user's. The mutation observer reacts only after the running code,
  // hence the wait.
  document.head.append(document.createElement("style"))
  await waitFor(() => expect(document.head.lastElementChild).toBe(injected()))
  // Unmounting runs the layout effect's cleanup, which takes the element out of the head.
  unmount()
  expect(injected()).toBeNull()
})

test("a theme without a style gives way to the default one, which is kept", async () => {
  // The active theme exists but its text is empty, which leads to the fallback branch.
  await ConfigStorage.set("css.activeThemeId", "vide")
  await ConfigStorage.set("css.themes", [{ id: "vide", name: "Vide", css: "" }])
  show()
  await waitFor(() => expect(injected()!.textContent).toContain("--surface"))
  // Both writes are awaited before the style is set, so once it shows they can be read without
  // another wait.
  expect(await ConfigStorage.get("css.activeThemeId")).toBe("default-theme")
  expect(await ConfigStorage.get("customCss")).toContain("--surface")
})
