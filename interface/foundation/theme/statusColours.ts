import { ensureContrast, hexToRgb, mixColours, type HexColour } from "./colours.ts"

const CHOSEN = {
  light: { success: "#25634d", warning: "#88501b", danger: "#a43e36", info: "#505f76" },
  dark: { success: "#10b981", warning: "#f59e0b", danger: "#ef4444", info: "#85cfff" },
}
type StatusColours = Record<keyof typeof CHOSEN.light, HexColour>

/** The colours that tell a success or a danger, legible on the surfaces of a palette (`paletteVariables`). */
export function statusColours(palette: ReadonlyMap<string, HexColour>, dark: boolean): StatusColours {
  const surfaces = ["--orvel-papier", "--orvel-surface", "--orvel-secondaire", "--orvel-hover"]
  const backgrounds = surfaces.map((name) => palette.get(name)!)
  const legible = Object.entries(CHOSEN[dark ? "dark" : "light"]).map(([status, chosen]) => [
    status,
    ensureContrast(chosen, backgrounds),
  ])
  return Object.fromEntries(legible) as StatusColours
}

/** The same for the style sheets. The tokens hold the grounds of messages for the default papers only. */
export function statusVariables(
  palette: ReadonlyMap<string, HexColour>,
  dark: boolean,
  hasDefaultPaper: boolean,
): [name: string, value: string][] {
  const channels = (colour: HexColour) => hexToRgb(colour).join(", ")
  const [surface, ink] = [palette.get("--orvel-surface")!, palette.get("--orvel-encre")!]
  return Object.entries(statusColours(palette, dark)).flatMap(([status, colour]) => {
    const ground = ensureContrast(mixColours(surface, colour, 0.12), [ink, colour])
    const text: [string, string][] = [
      [`--${status}`, colour],
      [`--${status}-6`, channels(colour)],
    ]
    return hasDefaultPaper ? text : [...text, [`--${status}-1`, channels(ground)]]
  })
}
