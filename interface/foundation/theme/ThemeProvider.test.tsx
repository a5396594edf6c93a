// @vitest-environment happy-dom
import { act, cleanup, renderHook, waitFor } from "@testing-library/react"
import { afterEach, expect, test, vi } from "vitest"
import { ConfigStorage } from "../access/configStorage.ts"
import { ipcBridge } from "../bridge/ipcBridge.ts"
import { ThemeProvider, useThemeContext } from "./ThemeProvider.tsx"

afterEach(cleanup)

/**
 * Returns the result holder, not its `current`, which is replaced at every render; the tests must
 * read `looks.current` anew each time.
 */
const show = () => renderHook(useThemeContext, { wrapper: ThemeProvider }).result

test("a theme shows at once everywhere it is read, and is taken back when it cannot be kept", async () => {
  ipcBridge.application.getZoomFactor.provider(() => 1)
  const looks = show()
  await act(() => looks.current.setTheme("dark"))
  // A function, so that each call reads the four places afresh: the context, both attributes and
  // the mirror in local storage.
  const shown = () => [
    looks.current.theme,
    document.documentElement.getAttribute("data-theme"),
    document.body.getAttribute("data-theme"),
    localStorage.getItem("__orvel_theme"),
  ]
  expect(shown()).toEqual(["dark", "dark", "dark", "dark"])
  expect(await ConfigStorage.get("theme")).toBe("dark")

  vi.spyOn(console, "error").mockImplementation(() => {})
  // Only the next save fails. By then "light" is already applied, so the "dark" expected below
  // proves that it was taken back everywhere.
  vi.spyOn(ConfigStorage, "set").mockRejectedValueOnce(new Error("plein"))
  await act(() => looks.current.setTheme("light"))
  expect(shown()).toEqual(["dark", "dark", "dark", "dark"])
})

test("the scale of the texts is the window's zoom, within its bounds", async () => {
  const zoom = vi.fn<() => unknown>(() => 2)
  ipcBridge.application.getZoomFactor.provider(zoom as () => number)
  // Answers with a little less than was asked, so the 1.1 expected at the end shows that the scale
  // follows the window's answer and not the requested 1.2.
  ipcBridge.application.setZoomFactor.provider(({ factor }) => factor - 0.1)
  const looks = show()
  // A zoom of 2 is brought down to the upper bound.
  await waitFor(() => expect(looks.current.fontScale).toBe(1.3))
  // An answer that isn't a number must leave the last scale standing when the resize asks again.
  zoom.mockReturnValue("large")
  await act(async () => void window.dispatchEvent(new Event("resize")))
  expect(looks.current.fontScale).toBe(1.3)
  await act(() => looks.current.setFontScale(1.2))
  expect(looks.current.fontScale).toBeCloseTo(1.1)
})
