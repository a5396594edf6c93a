/*
 * Checks how custom styles are prepared, how a background block is replaced, and which style text
 * wins between the stored one, the theme's and the one on screen.
 */
import { expect, test } from "vitest"
import { decideCustomCss, DEFAULT_THEME_CSS, prepareCustomCss, withBackgroundCss } from "./customStyles.ts"

// The rows cover what the pattern must leave alone: selectors with a colon, declarations already
// important, comments, and names holding a digit such as `--bg-1`.
test.each([
  ["--surface: #fff; --bg-1: #fff;", "--surface: #fff !important; --bg-1: #fff;"],
  ["a:hover{color:red;}", "a:hover{color: red !important;}"],
  ["a{color:red !important;margin:0;}", "a{color:red !important;margin: 0 !important;}"],
  [
    "a{margin:0;padding:1px;}b{top:0;}",
    "a{margin: 0 !important;padding: 1px !important;}b{top: 0 !important;}",
  ],
  ["/* note */ color: red;", "/* note */ color: red !important;"],
])("%s", (css, expected) => {
  expect(prepareCustomCss(css)).toBe(`/* Styles personnalisés */\n${expected}`)
})

// The first block must go whole, while the style text before it stays, followed by one blank line.
test("a second background replaces the first", () => {
  const twice = withBackgroundCss(withBackgroundCss("a{top:0}", "un.png"), "deux.png")
  expect(twice).toContain("deux.png")
  expect(twice).not.toContain("un.png")
  expect(twice.startsWith("a{top:0}\n\n/*")).toBe(true)
})

// The last two rows sit on either side of the 2000 ms grace: at 1500 the text on screen stays, at
// 2500 the stored one returns.
test.each([
  [
    { activeThemeId: "", savedCss: "" },
    { shouldSkipApply: false, shouldHealStorage: false, effectiveCss: "" },
  ],
  [
    { activeThemeId: "default-theme", savedCss: "" },
    { shouldSkipApply: false, shouldHealStorage: true, effectiveCss: DEFAULT_THEME_CSS },
  ],
  [
    { savedCss: "old", currentUiCss: "new", now: 1_500 },
    { shouldSkipApply: true, shouldHealStorage: false, effectiveCss: "new" },
  ],
  [
    { savedCss: "old", currentUiCss: "new", now: 2_500 },
    { shouldSkipApply: false, shouldHealStorage: false, effectiveCss: "old" },
  ],
])("%o", (state, decision) => {
  // The row is spread last, so it overrides these defaults. Their age of 10000 ms is past the
  // grace, which therefore counts only where a row sets its own `now`.
  expect(decideCustomCss({ currentUiCss: "", lastUiCssUpdateAt: 0, now: 10_000, ...state })).toEqual(decision)
})
