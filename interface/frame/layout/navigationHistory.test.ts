/*
 * Checks the window's history as plain functions, where `visit` records an arrival and `step`
 * moves the index. The cases cover redirects, tabs, the browser's own buttons and the limit on
 * entries.
 */
import { expect, test } from "vitest"
import { step, visit, type NavigationHistory } from "./navigationHistory.ts"

const start: NavigationHistory = { entries: ["/projets"], index: 0 }
/**
 * Pushes the places in turn onto `start`: `through("/a", "/b")` has three entries and index 2.
 */
const through = (...places: string[]) =>
  places.reduce((history, place) => visit(history, place, "PUSH"), start)

test("a new place after two steps back takes the place of what lay ahead", () => {
  const back = step(step(through("/a", "/b", "/c"), -1)!, -1)!
  // Identity matters here: the provider sets its state whenever `visit` answers another object.
  expect(visit(back, back.entries[back.index]!, "REPLACE")).toBe(back)
  expect(visit(back, "/d", "PUSH")).toEqual({ entries: ["/projets", "/a", "/d"], index: 2 })
  expect(step(start, -1)).toBeNull()
  expect(step(start, 1)).toBeNull()
})

test("going back never lands on a redirect, which would lead forward again; tabs are places", () => {
  const redirected = visit(through("/planning"), "/planning?operation=12", "REPLACE")
  expect(redirected.entries).toEqual(["/projets", "/planning?operation=12"])
  // Only `onglet` differs, which pageKey leaves out, so this REPLACE adds an entry.
  const tab = visit(redirected, "/planning?operation=12&onglet=liste", "REPLACE")
  expect(tab.entries).toHaveLength(3)
})

test("the mouse's own buttons go back and forward too", () => {
  const all = through("/a", "/b")
  const back = visit(all, "/a", "POP")
  expect(back).toEqual({ ...all, index: 1 })
  expect(visit(back, "/b", "POP")).toEqual(all)
  expect(visit(back, "/lien", "POP").entries).toEqual(["/projets", "/a", "/lien"])
})

test("fifty places are kept", () => {
  // With `/projets` that makes 61 places; the last 50 run from /10 to /59.
  const { entries, index } = through(...Array.from({ length: 60 }, (_, place) => `/${place}`))
  expect([entries.length, entries[0], index]).toEqual([50, "/10", 49])
})
