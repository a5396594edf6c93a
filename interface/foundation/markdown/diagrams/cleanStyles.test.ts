/*
 * Checks that styles and attributes of a drawing keep references to its own fragments and lose
 * addresses that lead elsewhere. Both tables pair an input with the exact text that remains,
 * spaces and semicolons included.
 */
import { expect, test } from "vitest"
import { cleanStyleSheet } from "./cleanStyles.ts"
import { cleanAttribute } from "./sanitizeDiagramSvg.ts"

// An undefined result means that the attribute goes. A plain outside `url()` becomes "none", but a
// parenthesis within quotes keeps the pattern from matching the whole function, so the attribute,
// or that one declaration of a style, is dropped instead.
test.each([
  ["fill", "url(#fond)", "url(#fond)"],
  ["fill", "url('#fond')", "url('#fond')"],
  ["fill", "url(https://a.example/x)", "none"],
  ["fill", 'url("https://a.example/(x)")', undefined],
  ["filter", "url(https://a.example/a'b)", undefined],
  ["data-note", 'image-set("https://a.example/x" 1x)', undefined],
  ["data-note", "Lot 03 (gros œuvre)", "Lot 03 (gros œuvre)"],
  ["xlink:href", "#fleche", "#fleche"],
  ["href", "https://a.example", undefined],
  ["style", "fill: red; background: url(https://a.example/x)", "fill: red; background: none"],
  ["style", 'fill: red; background: url("https://a.example/(x)")', "fill: red"],
  ["style", "background: u/**/rl(https://a.example/x)", "background: none"],
  ["style", "background: \\75 rl(https://a.example/x)", "background: none"],
  // An escaped backslash would leave an escape for the browser to read.
  ["style", "background: \\\\75 rl(https://a.example/x)", "background: none"],
  ["style", "behavior: java\\73 cript:alert(1)", undefined],
])('%s="%s" reaches nothing outside the drawing', (name, value, kept) => {
  expect(cleanAttribute(name, value)).toBe(kept)
})

// The last sheet comes back empty: "data:" is looked for in the sheet as a whole, so one hit also
// costs the harmless rule before it.
test.each([
  ["@import url(https://a.example); .a { fill: red }", " .a { fill: red }"],
  [".a { fill: url(https://a.example); stroke: blue }", ".a { fill: none; stroke: blue }"],
  ['.a { fill: url("https://a.example/)"); stroke: blue }', ".a {; stroke: blue }"],
  [".a { background: url(#b) } .b { content: 'data:x' }", ""],
])("the sheet « %s » reaches nothing outside the drawing", (sheet, kept) => {
  expect(cleanStyleSheet(sheet)).toBe(kept)
})
