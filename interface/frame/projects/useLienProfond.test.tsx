// @vitest-environment happy-dom
import { act, renderHook } from "@testing-library/react"
import { expect, test, vi } from "vitest"
import { useLienProfond } from "./useLienProfond.ts"

test("a link waits for its project, and is followed once", async () => {
  window.location.hash = "#/planning?operation=p&tache=t"
  const choisirOperation = vi.fn()
  const suite = vi.fn()
  const { rerender } = renderHook(
    ({ chargee }) => useLienProfond({ chargee, choisirOperation, suite: (params) => suite(String(params)) }),
    { initialProps: { chargee: "autre" } },
  )
  // The page has "autre" loaded while the link names "p": the project is asked for and the rest of
  // the link is kept.
  expect(choisirOperation).toHaveBeenCalledExactlyOnceWith("p")
  expect(suite).not.toHaveBeenCalled()
  rerender({ chargee: "p" })
  // The same project again runs no effect, so the link is not acted on twice.
  rerender({ chargee: "p" })
  expect(suite).toHaveBeenCalledExactlyOnceWith("operation=p&tache=t")
  // With "p" loaded already, the link goes straight to `suite`.
  act(() => void window.dispatchEvent(new Event("hashchange")))
  expect(suite).toHaveBeenCalledTimes(2)
})
