/*
 * Gives the components below the theme, the colour scheme and the text scale, with a setter for
 * each. Loading of the two stored looks begins when the module is imported; each then lives both
 * in an attribute of the document and in React state, which follows that attribute. Setters go
 * through chooseAppearance, which shows the value, saves it and takes it back if saving fails.
 */
import { createContext, useCallback, useContext, useEffect, useMemo, useState, type ReactNode } from "react"
import {
  appearanceInForce,
  chooseAppearance,
  COLOUR_SCHEME,
  loadInitialAppearance,
  THEME,
  type AppearanceSetting,
} from "./appearance.ts"
import { useFontScaleState } from "./useFontScaleState.ts"

export interface ThemeContextValue {
  /** "light" or "dark". */
  theme: string
  setTheme(theme: string): Promise<void>
  colorScheme: string
  setColorScheme(scheme: string): Promise<void>
  /** 1 is the normal size of the texts. */
  fontScale: number
  setFontScale(scale: number): Promise<void>
}

const ThemeContext = createContext<ThemeContextValue | null>(null)

// Started while the rest of the page still loads.
const initialTheme = loadInitialAppearance(THEME)
const initialColourScheme = loadInitialAppearance(COLOUR_SCHEME)

function useAppearanceState(
  setting: AppearanceSetting,
  initial: Promise<string>,
): [string, (value: string) => Promise<void>] {
  // Starts from the attribute already on the document, or the default if there is none, so the
  // first render agrees with what the page shows.
  const [value, show] = useState(() => appearanceInForce(setting))
  // Reads the attribute again instead of taking the promise's value: a choice made after loading
  // ended but before this runs would otherwise be replaced in the state by the older one.
  useEffect(() => void initial.then(() => show(appearanceInForce(setting))), [setting, initial])
  return [value, useCallback((next: string) => chooseAppearance(setting, next, show), [setting])]
}

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [theme, setTheme] = useAppearanceState(THEME, initialTheme)
  const [colorScheme, setColorScheme] = useAppearanceState(COLOUR_SCHEME, initialColourScheme)
  const [fontScale, setFontScale] = useFontScaleState()
  // Keeps the same object while nothing in it changes, so a render of the provider alone doesn't
  // render every reader of the context.
  const value = useMemo(
    () => ({ theme, setTheme, colorScheme, setColorScheme, fontScale, setFontScale }),
    [theme, setTheme, colorScheme, setColorScheme, fontScale, setFontScale],
  )
  return <ThemeContext value={value}>{children}</ThemeContext>
}

export function useThemeContext(): ThemeContextValue {
  const value = useContext(ThemeContext)
  if (!value) throw new Error("useThemeContext must be used within ThemeProvider")
  return value
}
