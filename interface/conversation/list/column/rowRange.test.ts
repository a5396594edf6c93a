/*
 * Checks the row arithmetic of a column on rows of uneven height, whose tops stand at 0, 100, 150,
 * 550 and 650.
 */
import { expect, test } from "vitest"
import { lastRows, nextRange, rowsBetween } from "./rowRange.ts"

const heights = [100, 50, 400, 100, 100]

test.each([
  [0, 100, { from: 0, to: 1 }],
  [-500, 101, { from: 0, to: 2 }],
  [160, 200, { from: 2, to: 3 }],
  [560, 900, { from: 3, to: Infinity }],
  [2000, 3000, { from: 4, to: Infinity }],
])("between %i and %i stand the rows %j", (top, bottom, range) => {
  expect(rowsBetween(heights, top, bottom)).toEqual(range)
})

test("a list opens on what fills the view", () => {
  // Counted from the end, 100 + 100 + 400 is the first sum to reach 250, so drawing starts at row
  // 2.
  expect(lastRows(heights, 250)).toEqual({ from: 2, to: Infinity })
  expect(lastRows(heights, 5000)).toEqual({ from: 0, to: Infinity })
  expect(lastRows([], 500)).toEqual({ from: 0, to: Infinity })
})

test("rows stay drawn until they are far, and a jump leaves them all", () => {
  const drawn = { from: 10, to: 20 }
  expect(nextRange(drawn, { from: 14, to: 24 }, { from: 8, to: 30 })).toEqual({ from: 10, to: 24 })
  // Row 12 is the first that isn't far, so rows 10 and 11 go although they were drawn.
  expect(nextRange(drawn, { from: 14, to: 24 }, { from: 12, to: 30 })).toEqual({ from: 12, to: 24 })
  expect(nextRange(drawn, { from: 90, to: 95 }, { from: 80, to: 99 })).toEqual({ from: 90, to: 95 })
})
