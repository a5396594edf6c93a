/*
 * Decides which custom style text the page should carry and prepares it for use. The active
 * theme's id is resolved to its text, with its cover added as a marked background block;
 * decideCustomCss weighs that against the stored text and the one on screen; prepareCustomCss then
 * makes declarations important. All of it works on texts and touches neither the document nor
 * storage.
 */
import tokens from "./tokens.css?raw"

/** A look of the interface: its style text is laid over the pages' own. */
export interface Theme {
  id: string
  name: string
  isPreset: boolean
  css: string
  /** Background image. */
  cover?: string
  createdAt: number
  updatedAt: number
}

export const DEFAULT_THEME_ID = "default-theme"
/**
 * The dark selector must be replaced first: it contains the second one, which would otherwise turn
 * it into `[data-theme="dark"]:root` and leave the first replacement nothing to find.
 */
export const DEFAULT_THEME_CSS = tokens
  .replaceAll('[data-theme="dark"][data-color-scheme="default"]', "[data-theme='dark']")
  .replaceAll('[data-color-scheme="default"]', ":root")

const loadedAt = Date.now()
export const THEME_PRESETS: readonly Theme[] = [
  {
    id: DEFAULT_THEME_ID,
    name: "Industrial Precision",
    isPreset: true,
    css: DEFAULT_THEME_CSS,
    createdAt: loadedAt,
    updatedAt: loadedAt,
  },
]

/** A page may show a style before it is stored: for this long, the stored one doesn't come back over it. */
export const CUSTOM_CSS_GRACE_MS = 2_000

const BACKGROUND_START = "/* Orvel Theme Background Start */"
const BACKGROUND_END = "/* Orvel Theme Background End */"

export function resolveThemeCss(activeThemeId: string, savedThemes: readonly Theme[]): string {
  const wanted = activeThemeId || DEFAULT_THEME_ID
  // Presets come first, so a saved theme with the same id can't take a preset's place.
  const theme = [...THEME_PRESETS, ...savedThemes].find((candidate) => candidate.id === wanted)
  if (!theme) return wanted === DEFAULT_THEME_ID ? "" : DEFAULT_THEME_CSS
  // A theme whose text already holds a background block keeps that one; its cover is added only
  // where there is none.
  const needsCover =
    theme.id !== DEFAULT_THEME_ID && theme.cover && theme.css && !theme.css.includes(BACKGROUND_START)
  return needsCover ? withBackgroundCss(theme.css, theme.cover!) : (theme.css ?? "")
}

export interface CustomCssState {
  savedCss?: string
  activeThemeId?: string
  savedThemes?: readonly Theme[]
  currentUiCss: string
  /**
   * In milliseconds on the clock of Date.now(), against which the age is measured.
   */
  lastUiCssUpdateAt: number
  now?: number
}

export interface CustomCssDecision {
  shouldSkipApply: boolean
  /** The stored text lags behind its theme and must be written again. */
  shouldHealStorage: boolean
  effectiveCss: string
}

export function decideCustomCss(state: CustomCssState): CustomCssDecision {
  const saved = state.savedCss ?? ""
  const themeCss = resolveThemeCss(state.activeThemeId ?? "", state.savedThemes ?? [])
  // With an active theme, its text wins over a differing stored one, and the grace period isn't
  // considered.
  if (state.activeThemeId && saved !== themeCss)
    return { shouldSkipApply: false, shouldHealStorage: true, effectiveCss: themeCss }

  // Within the grace, a non-empty text on screen that differs from the stored one stays: an update
  // at 0 still holds at 1500 and no longer at 2000.
  const age = (state.now ?? Date.now()) - state.lastUiCssUpdateAt
  if (age < CUSTOM_CSS_GRACE_MS && state.currentUiCss && saved !== state.currentUiCss)
    return { shouldSkipApply: true, shouldHealStorage: false, effectiveCss: state.currentUiCss }

  return { shouldSkipApply: false, shouldHealStorage: false, effectiveCss: saved }
}

/**
 * The user's styles win over the pages' own. A declaration starts after "{", ";" or a comment: what only looks like
 * one, as `a:hover{color:red;`, keeps its selector.
 */
export function prepareCustomCss(css: string): string {
  if (!css.trim()) return ""
  // The look-behind sees the preceding ";" without consuming it, so in `margin:0;padding:1px;`
  // both declarations match. Values holding "!" are passed over, which keeps `!important` from
  // being doubled. A declaration needs its closing ";" to match: `a{top:0}` stays as it is.
  const important = css.replace(
    /(?<=(?:^|[{;]|\*\/)\s*)([a-z-]+)\s*:([^!;{}]*);/gi,
    (_declaration, name: string, value: string) => `${name}: ${value.trim()} !important;`,
  )
  return `/* Styles personnalisés */\n${important}`.trim()
}

export function withBackgroundCss(css: string, image: string): string {
  const withoutBlocks = css
    .split(BACKGROUND_START)
    .map((piece, index) => {
      // The piece before the first start marker belongs to no block. Each later one began with a
      // marker, which the split removed.
      if (index === 0) return piece
      const end = piece.indexOf(BACKGROUND_END)
      // A block that is never closed gets its marker back, so the text after it isn't lost. A
      // closed one is cut through its end marker and the line break that follows.
      return end < 0
        ? BACKGROUND_START + piece
        : piece.slice(end + BACKGROUND_END.length).replace(/^\r?\n/, "")
    })
    .join("")
    .trim()
  // An empty image gives an empty block, which the filter drops: the call then only removes the
  // old background.
  return [withoutBlocks, backgroundBlock(image)].filter(Boolean).join("\n\n")
}

function backgroundBlock(image: string): string {
  if (!image) return ""
  // The block must open and close with the markers that withBackgroundCss looks for, or the next
  // image would be added beside this one. JSON.stringify quotes the image and escapes quotes
  // within it.
  return `${BACKGROUND_START}
body, html, .ant-layout, .app-shell {
  background: transparent url(${JSON.stringify(image)}) no-repeat center / cover fixed;
}
.layout-content, .ant-layout-content, .chat-layout-content, .conversation-layout-content,
.bg-1, .bg-2:not(.app-titlebar):not(.flex.flex-col.h-full):not(.flex.items-center.justify-center) {
  background-color: transparent;
}
.layout-content::before, .chat-layout-content::before, .conversation-layout-content::before {
  background: transparent;
  opacity: 0;
}
${BACKGROUND_END}`
}
