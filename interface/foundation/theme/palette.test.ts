/*
 * Pins the colours derived from a palette, in light and dark mode. Exact values are checked for
 * the default palette and for awkward ones, such as pure white paper or a yellow accent; the
 * status colours are held to a minimum contrast instead. The last tests cover the reading of a
 * stored palette and the agreement between the style sheet and the default palette.
 */
import { readFileSync } from "node:fs"
import { expect, test } from "vitest"
import { contrastBetween } from "./colours.ts"
import { DEFAULT_PALETTE, normalisePalette, paletteVariables, type Palette } from "./palette.ts"
import { statusColours } from "./statusColours.ts"

/**
 * Lays the given fields over the default palette and returns only the named variables, so a row
 * states just what it is about.
 */
const shown = (palette: Partial<Palette>, dark: boolean, names: string[]) => {
  const variables = paletteVariables({ ...DEFAULT_PALETTE, ...palette }, dark)
  return Object.fromEntries(names.map((name) => [name, variables.get(name)]))
}

// The rows show how the derivation adapts. White paper gets a darker surface, #f6f6f6, and dark
// paper in light mode gets a light ink, #999ca4. A yellow accent used as text is darkened to
// #696900 in light mode but stays #ffff00 in dark mode.
test.each<[string, Partial<Palette>, boolean, Record<string, string>]>([
  [
    "default, light",
    {},
    false,
    {
      "--orvel-surface": "#fffdf9",
      "--orvel-encre": "#0b1326",
      "--orvel-muet": "#526078",
      "--orvel-accent": "#8a490d",
      "--on-primary": "#0b1326",
      "--bordure-champ": "#808285",
    },
  ],
  [
    "default, dark",
    {},
    true,
    { "--orvel-selection": "#413321", "--orvel-encre": "#dae2fd", "--bordure-champ": "#667593" },
  ],
  [
    "white paper",
    { papier: "#ffffff" },
    false,
    {
      "--orvel-surface": "#f6f6f6",
      "--orvel-secondaire": "#eeeeee",
      "--orvel-hover": "#e8e8e8",
      "--orvel-selection": "#fff1e0",
      "--orvel-filet": "#c9cbcf",
      "--bordure-champ": "#81858f",
    },
  ],
  [
    "dark paper in light mode",
    { papier: "#202020" },
    false,
    {
      "--orvel-surface": "#282828",
      "--orvel-encre": "#999ca4",
      "--orvel-muet": "#949cab",
      "--orvel-accent": "#bb9573",
      "--orvel-filet": "#3b3b3d",
      "--bordure-champ": "#7b7d83",
    },
  ],
  [
    "yellow accent, light",
    { accent: "#ffff00" },
    false,
    { "--orvel-selection": "#f7f4d1", "--orvel-accent": "#696900" },
  ],
  [
    "yellow accent, dark",
    { accent: "#ffff00" },
    true,
    { "--orvel-selection": "#282f21", "--orvel-accent": "#ffff00" },
  ],
])("%s", (_name, palette, dark, expected) => {
  expect(shown(palette, dark, Object.keys(expected))).toEqual(expected)
})

// Several papers go against their mode, such as a near-white one in dark mode, so the colours
// can't rely on the mode alone.
test.each([
  ["#f6f3ed", false],
  ["#202020", false],
  ["#88aa66", false],
  ["#0b1326", true],
  ["#f0f0f0", true],
  ["#993333", true],
])("what went wrong can be read on paper %s, dark: %s", (paper, dark) => {
  // Both fields get the same colour, so the result doesn't depend on which of them a mode reads.
  const variables = paletteVariables({ ...DEFAULT_PALETTE, principale: paper, papier: paper }, dark)
  const surfaces = ["--orvel-papier", "--orvel-surface", "--orvel-hover"].map((name) => variables.get(name)!)
  // Each status colour must reach 4.5, the WCAG 2 minimum for normal text, on all three surfaces,
  // not just on the paper.
  for (const colour of Object.values(statusColours(variables, dark)))
    for (const surface of surfaces) expect(contrastBetween(colour, surface)).toBeGreaterThanOrEqual(4.5)
})

test("a stored palette is read field by field", () => {
  // The capitals are lowered and the valid field is kept, while "red", not being a "#rrggbb" text,
  // falls back to the default accent alone.
  expect(normalisePalette({ principale: "#ABCDEF", accent: "red" })).toEqual({
    ...DEFAULT_PALETTE,
    principale: "#abcdef",
  })
  expect(normalisePalette(null)).toEqual(DEFAULT_PALETTE)
})

test.each([
  ["light", 0],
  ["dark", 1],
])("the first paint in %s mode shows the default palette", (mode, index) => {
  // What precedes the dark selector is taken as the light part, what follows it as the dark one.
  // The selector must stay written exactly so in the style sheet, or the second piece would be
  // undefined.
  const styles = readFileSync(new URL("identity.css", import.meta.url), "utf8").split('[data-theme="dark"],')[
    index
  ]
  // The match is on the text, so spacing and letter case count. A change to the default palette or
  // its derivation must be carried into identity.css as well.
  for (const [name, value] of paletteVariables(DEFAULT_PALETTE, mode === "dark"))
    if (name.startsWith("--orvel-") && name !== "--orvel-ui-grid")
      expect(styles).toContain(`${name}: ${value};`)
})
