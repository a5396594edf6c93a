// @vitest-environment happy-dom
import { expect, test, vi } from "vitest"
import { routeMarkdownLink } from "./routeMarkdownLink.ts"
import { safeAddress } from "./safeAddress.ts"

test.each([
  ["#/projets/42", "interne"],
  [" #/reunions?operation=7 ", "interne"],
  ["#/conversation/7", "externe"],
  ["https://www.exemple.fr", "externe"],
  ["", undefined],
])("a press on « %s » leads %s", (address, outcome) => {
  // Set anew for each case, since they share one window: an external or empty address must leave
  // this hash as it is.
  window.location.hash = "#/depart"
  // Gives a promise, because `routeMarkdownLink` calls `catch` on what it gets back.
  const open = vi.fn(async () => undefined)
  expect(routeMarkdownLink(address, open)).toBe(outcome)
  expect(window.location.hash).toBe(outcome === "interne" ? address.trim() : "#/depart")
  expect(open).toHaveBeenCalledTimes(outcome === "externe" ? 1 : 0)
})

test.each([
  ["https://www.exemple.fr/a:b", "https://www.exemple.fr/a:b"],
  ["plans/r+1.pdf", "plans/r+1.pdf"],
  ["file:///C:/plans/r+1.pdf", "/C:/plans/r+1.pdf"],
  ["javascript:alert(1)", undefined],
  ["java\nscript:alert(1)", undefined],
  ["\u0001JavaScript:alert(1)", undefined],
  ["data:text/html,x", undefined],
])("%j is followed as %s", (address, followed) => {
  expect(safeAddress(address)).toBe(followed)
})
