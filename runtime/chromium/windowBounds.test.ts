/*
 * Checks correctedSize on a window with minimums and on a fixed one; null means that the size may
 * stay.
 */
import { expect, test } from "vitest"
import { correctedSize } from "./windowBounds.ts"

const main = { width: 1280, height: 860, minimumWidth: 940, minimumHeight: 600 }
const fixed = { width: 340, height: 170, resizable: false }

// Below the minimum of 940, a width of 500 is raised and the height kept, but not while minimized.
test.each([
  [{ width: 1000, height: 700 }, "normal", main, null],
  [{ width: 500, height: 700 }, "normal", main, { width: 940, height: 700 }],
  [{ width: 500, height: 700 }, "minimized", main, null],
  [{ width: 400, height: 170 }, "normal", fixed, { width: 340, height: 170 }],
] as const)("a window of %o (%s) goes back to an allowed size", (size, windowState, rules, expected) => {
  expect(correctedSize({ ...size, windowState }, rules)).toEqual(expected)
})
