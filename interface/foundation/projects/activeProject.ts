import { useSyncExternalStore } from "react"
import { ACTIVE_PROJECT_KEY } from "../state/storageKeys.ts"
import { dispatchWindowEvent, onWindowEvent } from "../state/windowEvents.ts"
import { sessionStore } from "../storage/safeStorage.ts"

/** The project this window works on; each window has its own. */
export function readActiveProject(): string | null {
  return sessionStore.get(ACTIVE_PROJECT_KEY)
}

/** `null` leaves the window without an active project. */
export function setActiveProject(id: string | null): void {
  sessionStore.set(ACTIVE_PROJECT_KEY, id)
  dispatchWindowEvent("orvel:projet-actif")
}

export function useActiveProject(): string | null {
  return useSyncExternalStore((changed) => onWindowEvent("orvel:projet-actif", changed), readActiveProject)
}
