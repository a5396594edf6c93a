/*
 * Checks the text that a code block shows and the memory of which blocks are open. Formatting may
 * indent JSON again, but must give back the written text where parsing would alter it. The store
 * of choices is shared by the whole module, so a test that fills it leaves its entries to those
 * after it.
 */
import { expect, test } from "vitest"
import { codeBlockStateKey, isCodeBlockExpanded, keepCodeBlockState } from "./codeBlockStates.ts"
import { formatCodeText } from "./formatCodeText.ts"

const indented = (...lines: string[]) => lines.join("\n")

// The last case loses one line break of two: only the one that ends the block is dropped.
test.each([
  [
    '{"lot":3,"marches":[1,2.5]}\n',
    indented("{", '  "lot": 3,', '  "marches": [', "    1,", "    2.5", "  ]", "}"),
  ],
  ['{ "voile": "V12 : 1.50", "é": "\\u00e9" }', indented("{", '  "voile": "V12 : 1.50",', '  "é": "é"', "}")],
  // A number that JavaScript would change, a key written twice, keys that would change places.
  ['{"siret":12345678901234567890}', '{"siret":12345678901234567890}'],
  ['{"prix":1.50}', '{"prix":1.50}'],
  ['{"a":1,"a":2}', '{"a":1,"a":2}'],
  ['{"b":1,"2":2}', '{"b":1,"2":2}'],
  ["const a = 1\n\n", "const a = 1\n"],
])("%s is shown with everything it says", (written, shown) => {
  expect(formatCodeText(written)).toBe(shown)
})

test("the choices of the last 200 blocks are kept", () => {
  const keys = Array.from({ length: 201 }, (_, index) =>
    codeBlockStateKey("ts", [`bloc ${index}`, "a", "b", "c"]),
  )
  // The 201st choice pushes out the oldest, so "bloc 0" reads as closed again.
  for (const key of keys) keepCodeBlockState(key, true)
  expect(keys.map(isCodeBlockExpanded)).toEqual([false, ...Array(200).fill(true)])
})
