import { ConfigStorage } from "../access/configStorage.ts"
import { COLOUR_SCHEME_MIRROR_KEY, THEME_MIRROR_KEY } from "../state/storageKeys.ts"
import { localStore } from "../storage/safeStorage.ts"

/**
 * A choice of looks: kept in the configuration storage, shown by attributes that the style sheets read, and mirrored
 * where index.html finds it before the first paint.
 */
export interface AppearanceSetting {
  configKey: "theme" | "colorScheme"
  mirrorKey: string
  byDefault: string
  attribute: string
  /** As the messages of the console name it. */
  label: string
}

export const THEME: AppearanceSetting = {
  configKey: "theme",
  mirrorKey: THEME_MIRROR_KEY,
  byDefault: "light",
  attribute: "data-theme",
  label: "theme",
}

export const COLOUR_SCHEME: AppearanceSetting = {
  configKey: "colorScheme",
  mirrorKey: COLOUR_SCHEME_MIRROR_KEY,
  byDefault: "default",
  attribute: "data-color-scheme",
  label: "color scheme",
}

export function appearanceInForce({ attribute, byDefault }: AppearanceSetting): string {
  return document.documentElement.getAttribute(attribute) || byDefault
}

export function applyAppearance({ attribute, mirrorKey, configKey }: AppearanceSetting, value: string): void {
  document.documentElement.setAttribute(attribute, value)
  if (configKey === "theme") document.body?.setAttribute(attribute, value)
  localStore.set(mirrorKey, value)
}

export async function loadInitialAppearance(setting: AppearanceSetting): Promise<string> {
  let value = setting.byDefault
  try {
    const stored = await ConfigStorage.get(setting.configKey)
    if (typeof stored === "string" && stored !== "") value = stored
  } catch (error) {
    console.error(`Failed to load initial ${setting.label}:`, error)
  }
  applyAppearance(setting, value)
  return value
}

/** Shown at once; a choice that could not be kept is taken back, unless another was made meanwhile. */
export async function chooseAppearance(
  setting: AppearanceSetting,
  value: string,
  show: (value: string) => void,
): Promise<void> {
  const previous = appearanceInForce(setting)
  applyAppearance(setting, value)
  show(value)
  try {
    await ConfigStorage.set(setting.configKey, value)
  } catch (error) {
    console.error(`Failed to save ${setting.label}:`, error)
    if (appearanceInForce(setting) !== value) return
    applyAppearance(setting, previous)
    show(previous)
  }
}
