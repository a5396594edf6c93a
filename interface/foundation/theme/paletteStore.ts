import { useSyncExternalStore } from "react"
import { dispatchWindowEvent, onWindowEvent } from "../state/windowEvents.ts"
import { localStore } from "../storage/safeStorage.ts"
import { normalisePalette, type Palette } from "./palette.ts"

const STORAGE_KEY = "orvel:palette"

/** The palette in force; it holds for this window even when the storage refuses to keep it. */
let current: Palette | undefined

function readPalette(): Palette {
  return (current ??= normalisePalette(localStore.getJson(STORAGE_KEY)))
}

export function savePalette(palette: Palette): void {
  current = normalisePalette(palette)
  localStore.setJson(STORAGE_KEY, current)
  dispatchWindowEvent("orvel:palette-change")
}

function subscribe(changed: () => void): () => void {
  const otherWindowChanged = ({ key }: StorageEvent) => {
    if (key !== null && key !== STORAGE_KEY) return
    current = undefined
    changed()
  }
  const stopListening = onWindowEvent("orvel:palette-change", changed)
  window.addEventListener("storage", otherWindowChanged)
  return () => {
    stopListening()
    window.removeEventListener("storage", otherWindowChanged)
  }
}

/** The user's palette, followed through every change in this window or another. */
export function usePalette(): Palette {
  return useSyncExternalStore(subscribe, readPalette)
}
