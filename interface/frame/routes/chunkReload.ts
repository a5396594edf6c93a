import { sessionStore } from "#interface/foundation/storage/safeStorage.ts"

const RELOADED_KEY = "__orvel_chunk_reload"

const CHUNK_FAILURE =
  /Failed to fetch dynamically imported module|Importing a module script failed|ChunkLoadError|error loading dynamically imported module/i

/**
 * The code of a page is missing when the application was updated under an open window: loading the window again finds
 * the new one. Once, since a page that stays missing would reload it for ever.
 */
export function reloadForMissingCode(error: unknown, reload: () => void): boolean {
  const message = error instanceof Error ? `${error.name}: ${error.message}` : String(error)
  if (!CHUNK_FAILURE.test(message) || sessionStore.get(RELOADED_KEY) !== null) return false
  // Without this mark nothing would stop the second reload.
  if (!sessionStore.set(RELOADED_KEY, "1")) return false
  reload()
  return true
}

export function reloadByUser(): void {
  sessionStore.set(RELOADED_KEY, null)
  window.location.reload()
}
