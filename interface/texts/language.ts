import i18next from "i18next"
import { initReactI18next } from "react-i18next"
import { ConfigStorage } from "../foundation/access/configStorage.ts"
import { ipcBridge } from "../foundation/bridge/ipcBridge.ts"
import { localStore } from "../foundation/storage/safeStorage.ts"
import { shownTexts } from "./french/shownTexts.ts"

const DEFAULT_LANGUAGE = "fr-FR"

const I18N_BUNDLES = {
  "fr-FR": () => import("./french/dictionary.ts"),
  "en-US": () => import("./english/dictionary.ts"),
}
export type LanguageCode = keyof typeof I18N_BUNDLES

const NAMESPACE = "translation"
const STORED_LANGUAGE = "i18nextLng"

/** Every page starts in French, whatever was chosen before: most screens exist in that language only. */
export function startLanguage(): void {
  let otherFrenchTexts: Promise<void> | undefined
  i18next.on("languageChanged", (language) => {
    document.documentElement.lang = language
  })
  void i18next.use(initReactI18next).init({
    lng: DEFAULT_LANGUAGE,
    fallbackLng: DEFAULT_LANGUAGE,
    resources: { [DEFAULT_LANGUAGE]: { [NAMESPACE]: shownTexts } },
    interpolation: { escapeValue: false },
    // The French texts that no screen shows yet are read when one is asked for.
    saveMissing: true,
    missingKeyHandler() {
      otherFrenchTexts ??= addDictionary(DEFAULT_LANGUAGE).catch((error: unknown) =>
        console.error(`Failed to load language ${DEFAULT_LANGUAGE}:`, error),
      )
    },
    react: { bindI18nStore: "added" },
  })
  localStore.set(STORED_LANGUAGE, DEFAULT_LANGUAGE)
  ipcBridge.systemSettings.languageChanged.on((event) => {
    const { language } = event as { language: LanguageCode }
    if (language === i18next.language) return
    applyLanguage(language).catch((error: unknown) => console.error("Failed to change language:", error))
  })
}

/** Changes the language of this page until it is loaded again. */
export async function changeLanguage(language: LanguageCode): Promise<void> {
  await applyLanguage(language)
  if (language !== i18next.language) return
  await ConfigStorage.set("language", language)
  ipcBridge.systemSettings.changeLanguage.invoke({ language }).catch(() => {})
}

let lastAsked: LanguageCode = DEFAULT_LANGUAGE

/** Of two languages asked for in a row the second one stays, whichever is read first. */
async function applyLanguage(language: LanguageCode): Promise<void> {
  lastAsked = language
  if (!i18next.hasResourceBundle(language, NAMESPACE)) await addDictionary(language)
  if (language !== lastAsked) return
  await i18next.changeLanguage(language)
  localStore.set(STORED_LANGUAGE, language)
}

async function addDictionary(language: LanguageCode): Promise<void> {
  const { dictionary } = await I18N_BUNDLES[language]()
  i18next.addResourceBundle(language, NAMESPACE, dictionary)
}
