import { theme as kit, type ThemeConfig } from "antd"
import { mixColours } from "./colours.ts"
import { paletteVariables, type Palette } from "./palette.ts"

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
  const status = dark
    ? { success: "#10b981", warning: "#f59e0b", danger: "#ef4444", info: "#85cfff" }
    : { success: "#25634d", warning: "#88501b", danger: "#a43e36", info: "#505f76" }

  return {
    algorithm: dark ? kit.darkAlgorithm : kit.defaultAlgorithm,
    token: {
      colorPrimary: palette.accent,
      colorSuccess: status.success,
      colorWarning: status.warning,
      colorError: status.danger,
      colorInfo: status.info,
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
      colorBorder: fieldBorder,
      colorBorderSecondary: rule,
      colorSplit: rule,
      colorFillSecondary: hover,
      colorFillTertiary: secondary,
      colorFillQuaternary: secondary,
      controlItemBgHover: hover,
      controlItemBgActive: selection,
      controlItemBgActiveHover: selection,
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
        colorPrimaryHover: mixColours(palette.accent, dark ? "#ffffff" : "#000000", 0.08),
        colorPrimaryActive: mixColours(palette.accent, dark ? "#ffffff" : "#000000", 0.16),
        defaultBorderColor: fieldBorder,
        defaultShadow: "none",
        primaryShadow: "none",
        dangerShadow: "none",
        fontWeight: 500,
      },
      Table: { headerBg: secondary, headerColor: muted, rowHoverBg: hover, borderColor: rule },
      Tabs: { itemSelectedColor: accentText, itemHoverColor: ink, inkBarColor: palette.accent },
      Tooltip: { colorBgSpotlight: dark ? "#2d3449" : "#20282b", colorTextLightSolid: "#ffffff" },
      Modal: { titleFontSize: 18 },
      Checkbox: { colorWhite: colour("--on-primary") },
      Tag: { defaultBg: secondary },
    },
  }
}
