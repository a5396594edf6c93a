/*
 * Lets the user switch the interface language from the sign-in page. It keeps no state: the value
 * shown is read from i18n, and a failed change is logged.
 */
import { Select } from "antd"
import { useTranslation } from "react-i18next"
import { changeLanguage, type LanguageCode } from "#interface/texts/language.ts"

/**
 * Each label is written in its own language, so that readers find theirs whatever the current one
 * is.
 */
const LANGUAGES: { value: LanguageCode; label: string }[] = [
  { value: "en-US", label: "English" },
  { value: "fr-FR", label: "Français" },
]

export function LanguageSelect() {
  const { i18n } = useTranslation()
  return (
    <Select
      className="sign-in-language"
      aria-label="Langue / Language"
      size="small"
      variant="borderless"
      popupMatchSelectWidth={false}
      options={LANGUAGES}
      value={i18n.language as LanguageCode}
      onChange={(language) =>
        changeLanguage(language).catch((error: unknown) => console.error("Failed to change language:", error))
      }
    />
  )
}
