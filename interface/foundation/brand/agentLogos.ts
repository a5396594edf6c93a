/*
 * Gives each agent family a picture as a string fit for an image source: imported SVG files for
 * `orvel` and `orvelrs`, initials on a coloured disc for the others. The drawings are built once,
 * when the module loads; `agentLogo` then picks by key and by the theme at the moment of the call,
 * so a change of theme shows only when it is called again.
 */
import { isDarkTheme } from "../theme/isDarkTheme.ts"
import orvelDark from "./orvel-dark.svg"
import orvelLight from "./orvel-light.svg"

/** An agent of another maker is shown by its initials. */
function monogram(initials: string, disc: string, ink = "#ffffff"): string {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32"><circle cx="16" cy="16" r="16" fill="${disc}"/><text x="16" y="21" font-family="sans-serif" font-size="14" font-weight="600" text-anchor="middle" fill="${ink}">${initials}</text></svg>`
  // Encoding is needed because a bare `#` would start a URL fragment and cut the drawing short:
  // `#a43e36` travels as `%23a43e36`.
  return `data:image/svg+xml,${encodeURIComponent(drawing)}`
}

const REMOTE = monogram("Oc", "#a43e36")

/** The logo of each agent family, as shown on a light page. */
export const AGENT_LOGOS: Readonly<Record<string, string>> = {
  orvel: orvelLight,
  orvelrs: orvelLight,
  claude: monogram("Cl", "#9a5b3c"),
  gemini: monogram("Ge", "#3c63a4"),
  qwen: monogram("Qw", "#5b4b9a"),
  codex: monogram("Cx", "#3a4448"),
  codebuddy: monogram("Cb", "#2f7f8c"),
  droid: monogram("Dr", "#4f7a3a"),
  goose: monogram("Go", "#596467"),
  hermes: monogram("He", "#88501b"),
  snow: monogram("Sn", "#4a7fa8"),
  auggie: monogram("Au", "#25634d"),
  kimi: monogram("Ki", "#505f76"),
  opencode: monogram("Op", "#20282b"),
  copilot: monogram("Co", "#6a4a8c"),
  openclaw: REMOTE,
  "openclaw-gateway": REMOTE,
  remote: REMOTE,
  vibe: monogram("Vi", "#b0562b"),
  nanobot: monogram("Na", "#3f7d6b"),
  qoder: monogram("Qo", "#7a5a2f"),
  cursor: monogram("Cu", "#44506a"),
}

/**
 * Holds only the families whose logo changes on a dark page; `opencode` swaps its dark disc for a
 * light one with dark ink.
 */
const DARK_LOGOS: Readonly<Record<string, string>> = {
  orvel: orvelDark,
  orvelrs: orvelDark,
  opencode: monogram("Op", "#f4f4f1", "#20282b"),
}

/** Null for a key that names no agent family. */
export function agentLogo(key: string | null | undefined): string | null {
  // Keys of the tables are lower case, so `Claude` finds `claude`.
  const family = (key ?? "").toLowerCase()
  // On a dark page `gemini` has no entry of its own and falls back to the light table.
  return (isDarkTheme() && DARK_LOGOS[family]) || AGENT_LOGOS[family] || null
}
