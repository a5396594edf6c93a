/*
 * Checks how the minimum is read from text, how versions are ordered and when an update becomes
 * mandatory, without fetching anything.
 */
import { expect, test } from "vitest"
import { comparer, estObligatoire, versionDuFichier } from "./versionMinimale.ts"

// The first `version` line alone counts: `bientôt` gives null although a readable line follows.
test.each([
  ["version: 1.2.3", "1.2.3"],
  ['# minimum\r\n  version : "v1.2.3-essai"\r\nautre: 9.9.9', "v1.2.3-essai"],
  ["versions: 1.2.3", null],
  ["version:\n4.5.6", null],
  ["version: bientôt\nversion: 1.2.3", null],
  ["<html>404</html>", null],
])("reads the minimum of %j", (text, minimum) => {
  expect(versionDuFichier(text)).toBe(minimum)
})

test("compares by numbers, whatever is around them", () => {
  // Reversed before sorting, so the comparison has to do the work. As text, `1.10.0` would come
  // before `1.2.3`; as numbers, 10 follows 2.
  const sorted = ["?", "0.9.12", "1.0.0", "1.2.3", "1.10.0", "10.0.0"]
  expect(sorted.toReversed().sort(comparer)).toEqual(sorted)
  expect(comparer("v1.2.3-essai", "1.2.3")).toBe(0)
  expect(comparer("?", null)).toBe(0)
})

test.each([
  ["1.2.3", "1.2.3", false],
  ["1.2.2", "v1.2.3-essai", true],
  ["1.2.3", null, false],
])("%s under the minimum %s: %s", (current, minimum, isMandatory) => {
  expect(estObligatoire(current, minimum)).toBe(isMandatory)
})
