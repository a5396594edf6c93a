import { theme as kit, type ThemeConfig } from "antd"
import { extremeAgainst, mixColours } from "./colours.ts"
import { paletteVariables, type Palette } from "./palette.ts"
import { statusColours } from "./statusColours.ts"

const FLOATING = "0 0 0 1px var(--border-base), var(--shadow-popup)"

/** The design tokens as the component kit takes them, so that its parts and ours look as one. */
export function kitTheme(palette: Palette, dark: boolean): ThemeConfig {
  const variables = paletteVariables(palette, dark)
  const colour = (name: string) => variables.get(name)!
  const surface = colour("--orvel-surface")
  const ink = colour("--orvel-encre")
  const muted = colour("--orvel-muet")
  const rule = colour("--orvel-filet")
  const fieldBorder = colour("--bordure-champ")
  const hover = colour("--orvel-hover")
  const secondary = colour("--orvel-secondaire")
  const selection = colour("--orvel-selection")
  const accentText = colour("--orvel-accent")
  // Softer than a field's: its text already tells a button.
  const buttonBorder = mixColours(fieldBorder, surface, 0.4)
  const awayFromText = extremeAgainst([colour("--on-primary")])
  const status = statusColours(variables, dark)

  const chosen = {
    colorPrimary: palette.accent,
    colorSuccess: status.success,
    colorWarning: status.warning,
    colorError: status.danger,
    colorInfo: status.info,
  }
  // The kit's dark mode dulls the colours it is given; ours are chosen for that mode already.
  const asChosen: typeof kit.darkAlgorithm = (_seed, derived) => ({ ...derived!, ...chosen })

  return {
    // One name for the kit's variables, whichever part of the page brings them.
    cssVar: { key: "orvel" },
    algorithm: [dark ? kit.darkAlgorithm : kit.defaultAlgorithm, asChosen],
    token: {
      ...chosen,
      colorLink: accentText,
      colorTextBase: ink,
      colorBgBase: colour("--orvel-papier"),
      colorText: ink,
      colorTextSecondary: muted,
      colorTextTertiary: muted,
      colorTextDescription: muted,
      colorTextPlaceholder: muted,
      colorTextHeading: ink,
      colorBgLayout: colour("--orvel-papier"),
      colorBgContainer: surface,
      colorBgElevated: surface,
      colorBgMask: "rgba(11, 19, 38, 0.42)",
      colorBorder: fieldBorder,
      colorBorderSecondary: rule,
      colorBorderDisabled: rule,
      colorSplit: rule,
      colorFillSecondary: hover,
      colorFillTertiary: secondary,
      colorFillQuaternary: secondary,
      controlItemBgHover: hover,
      controlItemBgActive: selection,
      controlItemBgActiveHover: selection,
      // What floats over a surface of its own colour needs an edge.
      boxShadow: FLOATING,
      boxShadowSecondary: FLOATING,
      fontFamily: "var(--font-body)",
      fontFamilyCode: "var(--font-mono)",
      fontSize: 14,
      borderRadius: 8,
      borderRadiusLG: 10,
      borderRadiusSM: 6,
      controlHeight: 36,
      controlHeightLG: 40,
      controlHeightSM: 28,
      wireframe: false,
    },
    components: {
      Button: {
        primaryColor: colour("--on-primary"),
        colorPrimaryHover: mixColours(palette.accent, awayFromText, 0.12),
        colorPrimaryActive: mixColours(palette.accent, awayFromText, 0.2),
        defaultBorderColor: buttonBorder,
        // The kit would write in the accent, which cannot be read on a light surface.
        defaultHoverColor: ink,
        defaultHoverBg: hover,
        defaultHoverBorderColor: buttonBorder,
        defaultActiveColor: ink,
        defaultActiveBg: hover,
        defaultActiveBorderColor: buttonBorder,
        defaultShadow: "none",
        primaryShadow: "none",
        dangerShadow: "none",
        fontWeight: 500,
      },
      Table: {
        headerBg: secondary,
        headerColor: muted,
        headerSplitColor: "transparent",
        rowHoverBg: hover,
        borderColor: rule,
        cellPaddingInlineMD: 12,
        cellPaddingBlockMD: 10,
      },
      Tabs: {
        itemColor: muted,
        itemSelectedColor: ink,
        itemActiveColor: ink,
        itemHoverColor: ink,
        inkBarColor: palette.accent,
      },
      Tooltip: { colorBgSpotlight: dark ? "#2d3449" : "#20282b", colorTextLightSolid: "#ffffff" },
      Modal: { titleFontSize: 18, borderRadiusLG: 12, marginXS: 12 },
      Checkbox: { colorWhite: colour("--on-primary") },
      Tag: { defaultBg: secondary },
    },
  }
}
