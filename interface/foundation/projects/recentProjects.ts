/*
 * Keeps a short list of project ids in the session storage, without duplicates.
 */
import { RECENT_PROJECTS_KEY } from "../state/storageKeys.ts"
import { sessionStore } from "../storage/safeStorage.ts"

const KEPT = 5

/** The projects opened lately in this window, newest first. */
export function recentProjects(): string[] {
  const stored = sessionStore.getJson(RECENT_PROJECTS_KEY)
  return Array.isArray(stored) ? stored.filter((id) => typeof id === "string").slice(0, KEPT) : []
}

export function rememberRecentProject(id: string): void {
  // Taking the id out first moves a reopened project to the front: a, b, c becomes c, a, b.
  const others = recentProjects().filter((other) => other !== id)
  sessionStore.setJson(RECENT_PROJECTS_KEY, [id, ...others].slice(0, KEPT))
}
