import { Select } from "antd"
import { useTranslation } from "react-i18next"

const LANGUAGES = [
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
      value={i18n.language}
      onChange={(language) =>
        i18n
          .changeLanguage(language)
          .catch((error: unknown) => console.error("Failed to change language:", error))
      }
    />
  )
}
