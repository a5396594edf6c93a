import { ConfigProvider, type ThemeConfig } from "antd"
import en from "antd/es/locale/en_US"
import fr from "antd/es/locale/fr_FR"
import { useEffect, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import { kitTheme } from "../theme/kitTheme.ts"
import type { Palette } from "../theme/palette.ts"
import { usePalette } from "../theme/paletteStore.ts"
import { useThemeContext } from "../theme/ThemeProvider.tsx"

let shared: { palette: Palette; dark: boolean; theme: ThemeConfig } | undefined

/**
 * One object for every part of the page that uses the kit, which derives hundreds of values and all its styles from
 * each new one.
 */
function sharedTheme(palette: Palette, dark: boolean): ThemeConfig {
  if (shared?.palette !== palette || shared.dark !== dark)
    shared = { palette, dark, theme: kitTheme(palette, dark) }
  return shared.theme
}

/** Gives the component kit our colours and the user's language. */
export function KitConfiguration({ children }: { children: ReactNode }) {
  const { theme } = useThemeContext()
  const palette = usePalette()
  const dark = theme === "dark"
  const kit = sharedTheme(palette, dark)
  const french = useTranslation().i18n.language === "fr-FR"

  // Short messages are drawn outside this tree.
  useEffect(
    () =>
      ConfigProvider.config({
        holderRender: (messages) => <ConfigProvider theme={kit}>{messages}</ConfigProvider>,
      }),
    [kit],
  )

  // The names of the months; no first screen has a calendar.
  useEffect(() => void (french && import("dayjs/locale/fr")), [french])

  return (
    <ConfigProvider locale={french ? fr : en} theme={kit}>
      {children}
    </ConfigProvider>
  )
}
