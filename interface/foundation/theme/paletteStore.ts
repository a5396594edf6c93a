import { useSyncExternalStore } from "react"
import { normalisePalette, type Palette } from "./palette.ts"

const STORAGE_KEY = "orvel:palette"
export const PALETTE_CHANGE_EVENT = "orvel:palette-change"

/** Text of the palette in force: it answers even when the storage refuses to keep it. */
let savedText: string | null = null
let current: { text: string | null; palette: Palette } | null = null

function storedText(): string | null {
  try {
    return localStorage.getItem(STORAGE_KEY)
  } catch {
    return null
  }
}

function parsed(text: string | null): unknown {
  try {
    return JSON.parse(text ?? "null")
  } catch {
    return null
  }
}

function readPalette(): Palette {
  const text = savedText ?? storedText()
  if (current?.text !== text || !current) current = { text, palette: normalisePalette(parsed(text)) }
  return current.palette
}

export function savePalette(palette: Palette): void {
  savedText = JSON.stringify(normalisePalette(palette))
  try {
    localStorage.setItem(STORAGE_KEY, savedText)
  } catch {
    // The palette then holds for this window only.
  }
  window.dispatchEvent(new Event(PALETTE_CHANGE_EVENT))
}

function subscribe(changed: () => void): () => void {
  const otherWindowChanged = (event: StorageEvent) => {
    if (event.key !== null && event.key !== STORAGE_KEY) return
    savedText = null
    changed()
  }
  window.addEventListener(PALETTE_CHANGE_EVENT, changed)
  window.addEventListener("storage", otherWindowChanged)
  return () => {
    window.removeEventListener(PALETTE_CHANGE_EVENT, changed)
    window.removeEventListener("storage", otherWindowChanged)
  }
}

/** The user's palette, followed through every change in this window or another. */
export function usePalette(): Palette {
  return useSyncExternalStore(subscribe, readPalette)
}
