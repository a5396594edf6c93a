/*
 * Turns the three chosen colours into CSS custom properties for both modes. Input is normalised,
 * then the mode's paper gives the surfaces, and the surfaces in turn decide how far the text
 * colours must move to stay legible, so that order matters. Hand-picked tints serve while the
 * default colours stand; otherwise tints are mixed from the paper. The style text adds the status
 * colours, which are computed from the finished variables.
 */
import {
  contrastBetween,
  ensureContrast,
  hexToRgb,
  isHexColour,
  mixColours,
  reachContrast,
  relativeLuminance,
  type HexColour,
} from "./colours.ts"
import { statusVariables } from "./statusColours.ts"

/** The three colours of the interface that a user may replace on this device. */
export interface Palette {
  /** Background of the dark mode, ink of the light one. */
  principale: HexColour
  /**
   * Fills take it unchanged; for text it passes through a contrast check first.
   */
  accent: HexColour
  /** Paper of the light mode. */
  papier: HexColour
}

/**
 * Keep these in lower case: they are compared as plain strings with normalised colours.
 */
export const DEFAULT_PALETTE: Palette = { principale: "#0b1326", accent: "#ff8c00", papier: "#f6f3ed" }

/** Chosen by eye for the default palette, where computed tints would be a shade too flat. */
const DEFAULT_TINTS = {
  light: {
    surface: "#fffdf9",
    secondary: "#eeeae2",
    hover: "#e9e5dc",
    selection: "#faead8",
    rule: "#dcd9d0",
    ink: DEFAULT_PALETTE.principale,
    muted: "#526078",
    accentText: "#8a490d",
  },
  dark: {
    surface: "#101d34",
    secondary: "#15233d",
    hover: "#1b2c49",
    selection: "#413321",
    rule: "#2d405f",
    ink: "#dae2fd",
    muted: "#a5b4ce",
    accentText: "#ffb362",
  },
} as const

/**
 * Accepts anything, such as parsed storage, and replaces each missing or malformed colour on its
 * own. Lower case makes "#FF8C00" equal to the default "#ff8c00", so the hand-picked tints still
 * apply.
 */
export function normalisePalette(value: unknown): Palette {
  const given = (typeof value === "object" && value !== null ? value : {}) as Partial<
    Record<keyof Palette, unknown>
  >
  const colour = (name: keyof Palette) => {
    const candidate = given[name]
    return isHexColour(candidate) ? candidate.toLowerCase() : DEFAULT_PALETTE[name]
  }
  return { principale: colour("principale"), accent: colour("accent"), papier: colour("papier") }
}

function hasDefaultPaper(palette: Palette, dark: boolean): boolean {
  const paper = dark ? "principale" : "papier"
  return palette[paper] === DEFAULT_PALETTE[paper]
}

/** The variables that colour the pages, every text legible on every surface it is drawn on. */
export function paletteVariables(given: Palette, dark: boolean): Map<string, string> {
  const palette = normalisePalette(given)
  const defaults = dark ? DEFAULT_TINTS.dark : DEFAULT_TINTS.light
  const base = dark ? palette.principale : palette.papier
  const isDefaultBase = hasDefaultPaper(palette, dark)
  const isDefaultAccent = palette.accent === DEFAULT_PALETTE.accent

  // Tints move away from the paper's own end of the scale: a dark paper is lightened, a light one
  // darkened.
  const tintDirection = relativeLuminance(base) < 0.35 ? "#ffffff" : "#000000"
  // Whichever of black and white stands out more on the paper; each surface is held to contrast
  // with it, so that some legible ink exists. It can differ from the tint direction: at luminance
  // 0.25 tints go towards white, while black contrasts more (0.30/0.05 = 6 against 1.05/0.30 =
  // 3.5).
  const extreme = contrastBetween("#000000", base) >= contrastBetween("#ffffff", base) ? "#000000" : "#ffffff"
  const tint = (chosen: HexColour, fraction: number) =>
    ensureContrast(isDefaultBase ? chosen : mixColours(base, tintDirection, fraction), [extreme])

  const surface = tint(defaults.surface, 0.035)
  const secondary = tint(defaults.secondary, 0.065)
  const hover = tint(defaults.hover, 0.09)
  // Mixed from paper and accent, so the hand-picked colour fits only when both are the defaults.
  const selection = ensureContrast(
    isDefaultBase && isDefaultAccent ? defaults.selection : mixColours(base, palette.accent, 0.12),
    [extreme],
  )

  // A new surface that carries text belongs in this list, or the texts below are not checked
  // against it.
  const backgrounds = [base, surface, secondary, hover, selection]
  const ink = ensureContrast(dark ? defaults.ink : palette.principale, backgrounds)
  const muted = ensureContrast(defaults.muted, backgrounds)
  const accentText = ensureContrast(isDefaultAccent ? defaults.accentText : palette.accent, backgrounds)
  const onAccent = ensureContrast(palette.principale, [palette.accent])
  const rule = isDefaultBase ? defaults.rule : mixColours(base, ink, 0.22)
  // Starts from the decorative rule, which has no contrast check of its own, and goes towards the
  // ink.
  const fieldBorder = reachContrast(rule, ink, [base, surface, secondary, hover])
  // Bare channels for use inside rgba(): "#ff8c00" gives "255, 140, 0".
  const accentChannels = hexToRgb(palette.accent).join(", ")

  return new Map([
    ["--orvel-papier", base],
    ["--orvel-surface", surface],
    ["--orvel-secondaire", secondary],
    ["--orvel-encre", ink],
    ["--orvel-muet", muted],
    ["--orvel-filet", rule],
    ["--bordure-champ", fieldBorder],
    ["--orvel-hover", hover],
    ["--orvel-selection", selection],
    ["--orvel-accent", accentText],
    ["--orvel-ui-grid", `rgba(${hexToRgb(ink).join(", ")}, .035)`],
    ["--primary", palette.accent],
    ["--color-primary", palette.accent],
    ["--primary-container", palette.accent],
    ["--primary-rgb", accentChannels],
    ["--primary-6", accentChannels],
    ["--on-primary", onAccent],
    ["--on-primary-container", onAccent],
  ])
}

const IDENTITY = "html[data-orvel-identite='orvel']"

/** The style text that lays a palette over the pages, in both modes. */
export function paletteStyleText(palette: Palette): string {
  const rule = (selectors: string[], dark: boolean) => {
    const variables = paletteVariables(palette, dark)
    const status = statusVariables(variables, dark, hasDefaultPaper(palette, dark))
    const declarations = [...variables, ...status].map(([name, value]) => `${name}:${value} !important;`)
    return `${selectors.join(",")}{${declarations.join("")}}`
  }
  // Body is named too, because a property declared on it would hide the one inherited from html.
  const light = rule([IDENTITY, `${IDENTITY} body`], false)
  // The extra attribute makes these selectors more specific than the light ones, so they win
  // although both are !important. The theme mark may sit on html or on body.
  const dark = rule(
    [
      `${IDENTITY}[data-theme='dark']`,
      `${IDENTITY}[data-theme='dark'] body`,
      `${IDENTITY} body[data-theme='dark']`,
    ],
    true,
  )
  return `${light}\n${dark}`
}
