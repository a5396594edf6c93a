/** Colour arithmetic on "#rrggbb" texts, with the contrast rules of WCAG 2. */

export type HexColour = string

const TEXT_CONTRAST = 4.5
const RULE_CONTRAST = 3
const BLACK = "#000000"
const WHITE = "#ffffff"

export function isHexColour(value: unknown): value is HexColour {
  return typeof value === "string" && /^#[0-9a-f]{6}$/i.test(value)
}

export function hexToRgb(colour: HexColour): [number, number, number] {
  const at = (start: number) => parseInt(colour.slice(start, start + 2), 16)
  return [at(1), at(3), at(5)]
}

export function mixColours(from: HexColour, to: HexColour, fraction: number): HexColour {
  const target = hexToRgb(to)
  const channels = hexToRgb(from).map((channel, index) => {
    const mixed = Math.round(channel + (target[index]! - channel) * fraction)
    return mixed.toString(16).padStart(2, "0")
  })
  return `#${channels.join("")}`
}

export function relativeLuminance(colour: HexColour): number {
  const [red, green, blue] = hexToRgb(colour).map((channel) => {
    const value = channel / 255
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4
  }) as [number, number, number]
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

export function contrastBetween(first: HexColour, second: HexColour): number {
  const [darker, lighter] = [relativeLuminance(first), relativeLuminance(second)].sort((a, b) => a - b) as [
    number,
    number,
  ]
  return (lighter + 0.05) / (darker + 0.05)
}

function lowestContrast(colour: HexColour, backgrounds: readonly HexColour[]): number {
  return Math.min(...backgrounds.map((background) => contrastBetween(colour, background)))
}

/** Black or white, whichever stands out more against all the backgrounds. */
export function extremeAgainst(backgrounds: readonly HexColour[]): HexColour {
  return lowestContrast(BLACK, backgrounds) > lowestContrast(WHITE, backgrounds) ? BLACK : WHITE
}

function firstMixReaching(
  contrast: number,
  from: HexColour,
  to: HexColour,
  backgrounds: readonly HexColour[],
): HexColour {
  for (let percent = 0; percent <= 100; percent++) {
    const mixed = mixColours(from, to, percent / 100)
    if (lowestContrast(mixed, backgrounds) >= contrast) return mixed
  }
  return to
}

/** The colour, moved toward black or white just enough to be read on every background. */
export function ensureContrast(colour: HexColour, backgrounds: readonly HexColour[]): HexColour {
  return firstMixReaching(TEXT_CONTRAST, colour, extremeAgainst(backgrounds), backgrounds)
}

/** The first mix between two colours that shows as a rule on every background. */
export function reachContrast(from: HexColour, to: HexColour, backgrounds: readonly HexColour[]): HexColour {
  return firstMixReaching(RULE_CONTRAST, from, to, backgrounds)
}
