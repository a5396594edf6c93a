/*
 * Checks the small text helpers together, one expected value per call.
 */
import { expect, test } from "vitest"
import { capitalize } from "./capitalize.ts"
import { foldAccents } from "./foldAccents.ts"
import { counted, plural } from "./plurals.ts"
import { textOrNull } from "./textOrNull.ts"

// 1.5 stays singular because the plural starts at 2, and thousands are parted by a narrow no-break
// space, written as an escape to be visible.
test.each([
  [foldAccents("Gros Œuvre — Étanchéité"), "gros oeuvre — etancheite"],
  [counted(0, "lot"), "0 lot"],
  [counted(1.5, "jour"), "1,5 jour"],
  [counted(1234, "photo"), "1\u202f234 photos"],
  [counted(2, "avenant signé", "avenants signés"), "2 avenants signés"],
  [plural(1, "réserve"), "réserve"],
  [capitalize("mars 2025"), "Mars 2025"],
  [capitalize(""), ""],
  [textOrNull("  a "), "a"],
  [textOrNull(" \n"), null],
  [textOrNull(3), null],
])("gives %s", (given, expected) => {
  expect(given).toBe(expected)
})
