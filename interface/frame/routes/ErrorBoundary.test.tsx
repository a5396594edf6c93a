// @vitest-environment happy-dom
import { render, screen } from "@testing-library/react"
import { beforeEach, expect, test, vi } from "vitest"
import { reloadForMissingCode } from "./chunkReload.ts"
import { ErrorBoundary } from "./ErrorBoundary.tsx"

// The mark of a reload already made lives in sessionStorage and would carry over from one test to
// the next.
beforeEach(() => sessionStorage.clear())

test("a page whose code is gone loads the window again, once", () => {
  const reload = vi.fn()
  const missing = new TypeError("Failed to fetch dynamically imported module: file:///a.js")
  // An unrelated error is refused before the mark is written, so the missing page that follows
  // still gets its reload.
  expect(reloadForMissingCode(new Error("autre"), reload)).toBe(false)
  expect(reloadForMissingCode(missing, reload)).toBe(true)
  // The mark is there now: the same failure is refused, and the caller has to show it.
  expect(reloadForMissingCode(missing, reload)).toBe(false)
  expect(reload).toHaveBeenCalledOnce()
})

test("a page that fails says so in its own place", () => {
  // Keeps the expected failure out of the test's output.
  vi.spyOn(console, "error").mockImplementation(() => {})
  const Broken = () => {
    throw new Error("panne")
  }
  render(
    <>
      <nav>Sommaire</nav>
      <ErrorBoundary>
        <Broken />
      </ErrorBoundary>
    </>,
  )
  expect(screen.getByRole("alert").textContent).toContain("Vos données ne sont pas perdues.")
  expect(screen.getByText("Sommaire")).toBeTruthy()
})
