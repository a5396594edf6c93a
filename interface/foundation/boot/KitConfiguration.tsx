import { ConfigProvider } from "antd"
import en from "antd/es/locale/en_US"
import fr from "antd/es/locale/fr_FR"
import { useEffect, useMemo, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import { kitTheme } from "../theme/kitTheme.ts"
import { usePalette } from "../theme/paletteStore.ts"
import { useThemeContext } from "../theme/ThemeProvider.tsx"

/** Gives the component kit our colours and the user's language. */
export function KitConfiguration({ children }: { children: ReactNode }) {
  const { theme } = useThemeContext()
  const palette = usePalette()
  const dark = theme === "dark"
  // The kit derives hundreds of values from it: the same object spares that work.
  const kit = useMemo(() => kitTheme(palette, dark), [palette, dark])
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
