import { createContext, type CSSProperties } from "react"

export interface CodeSettings {
  /** For the outer box of every block of code and every diagram. */
  codeStyle?: CSSProperties
  hiddenCodeCopyButton?: boolean
}

/** Reaches the blocks of code by itself, so that a change of it draws nothing else again. */
export const CodeSettingsContext = createContext<CodeSettings>({})
