/*
 * Switches between the light and the dark theme through the theme context, and renders nothing
 * while the sider is collapsed.
 */
import { Moon, Sun } from "lucide-react"
import { useTranslation } from "react-i18next"
import { useThemeContext } from "#interface/foundation/theme/ThemeProvider.tsx"

export function ThemeToggle({ collapsed }: { collapsed: boolean }) {
  const { theme, setTheme } = useThemeContext()
  const { t } = useTranslation()
  if (collapsed) return null
  const isDark = theme === "dark"
  // Label and icon tell where the click leads, not the present theme: in dark, the sun and the
  // light mode's label.
  const label = isDark ? t("settings.lightMode", "Clair") : t("settings.darkMode", "Sombre")
  const Icon = isDark ? Sun : Moon
  return (
    <button
      type="button"
      className="frame-icon-button"
      title={label}
      aria-label={label}
      onClick={() => void setTheme(isDark ? "light" : "dark")}
    >
      <Icon aria-hidden size={18} strokeWidth={1.75} />
    </button>
  )
}
