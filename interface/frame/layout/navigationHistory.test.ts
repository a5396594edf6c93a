import { expect, test } from "vitest"
import { step, visit, type NavigationHistory } from "./navigationHistory.ts"

const start: NavigationHistory = { entries: ["/projets"], index: 0 }
const through = (...places: string[]) => places.reduce((history, place) => visit(history, place), start)

test("a new place after two steps back takes the place of what lay ahead", () => {
  const back = step(step(through("/a", "/b", "/c"), -1)!, -1)!
  expect(visit(back, back.entries[back.index]!)).toBe(back)
  expect(visit(back, "/d")).toEqual({ entries: ["/projets", "/a", "/d"], index: 2 })
  expect(step(start, -1)).toBeNull()
  expect(step(start, 1)).toBeNull()
})

test("going back never lands on a redirect, which would lead forward again; tabs are places", () => {
  const redirected = visit(through("/planning"), "/planning?operation=12", true)
  expect(redirected.entries).toEqual(["/projets", "/planning?operation=12"])
  const tab = visit(redirected, "/planning?operation=12&onglet=liste", true)
  expect(tab.entries).toHaveLength(3)
})

test("fifty places are kept", () => {
  const { entries, index } = through(...Array.from({ length: 60 }, (_, place) => `/${place}`))
  expect([entries.length, entries[0], index]).toEqual([50, "/10", 49])
})
