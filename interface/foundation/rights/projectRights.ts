import { useEffect, useSyncExternalStore } from "react"
import type { MesDroits } from "#common/rights/rights.ts"
import { authFetch } from "../access/authFetch.ts"
import { backendBaseUrl } from "../access/backendBaseUrl.ts"
import { createSubscribers } from "../state/subscribers.ts"
import { dispatchWindowEvent, onWindowEvent } from "../state/windowEvents.ts"

const RETRY_AFTER_MS = 5_000

/** By project, the rights read; null for a project without rights of its own, where everything is editable. */
const known = new Map<string, MesDroits | null>()
const loads = new Map<string, Promise<void>>()
const changes = createSubscribers()
/** How many screens show each project, and the next attempt of those whose rights could not be read. */
const watches = new Map<string, number>()
const retries = new Map<string, ReturnType<typeof setTimeout>>()

/** Reads the user's rights on a project; one reading at a time, shared by those who ask during it. */
export function loadProjectRights(projectId: string): Promise<void> {
  const running = loads.get(projectId)
  if (running) return running
  const load = readRights(projectId).then(
    (rights) => settle(() => known.set(projectId, rights)),
    () => settle(() => retryLater(projectId)),
  )
  // After an emptying, the answer concerns the previous user: another load has taken its place, or none.
  const settle = (keep: () => void) => {
    if (loads.get(projectId) !== load) return
    loads.delete(projectId)
    stopRetry(projectId)
    keep()
    changes.notify()
  }
  loads.set(projectId, load)
  return load
}

async function readRights(projectId: string): Promise<MesDroits | null> {
  const response = await authFetch(`${backendBaseUrl}/api/operation/${encodeURIComponent(projectId)}`)
  if (!response.ok) throw new Error(`droits : ${response.status}`)
  const { mesDroits } = (await response.json()) as { mesDroits?: MesDroits | null }
  return mesDroits ?? null
}

function retryLater(projectId: string): void {
  if (!watches.has(projectId)) return
  retries.set(
    projectId,
    setTimeout(() => void loadProjectRights(projectId), RETRY_AFTER_MS),
  )
}

function stopRetry(projectId: string): void {
  clearTimeout(retries.get(projectId))
  retries.delete(projectId)
}

/** Rights that could not be read are asked again for as long as a screen watches the project. */
export function watchProjectRights(projectId: string): () => void {
  watches.set(projectId, (watches.get(projectId) ?? 0) + 1)
  return () => {
    const left = watches.get(projectId)! - 1
    if (left) watches.set(projectId, left)
    else {
      watches.delete(projectId)
      stopRetry(projectId)
    }
  }
}

/** Forgets every project's rights, which were those of another user or firm, and reads again those on screen. */
export function resetProjectRights(): void {
  known.clear()
  loads.clear()
  for (const projectId of retries.keys()) stopRetry(projectId)
  changes.notify()
  dispatchWindowEvent("orvel:droits-changes")
  for (const projectId of watches.keys()) void loadProjectRights(projectId)
}

if (typeof window !== "undefined") onWindowEvent("orvel:session", resetProjectRights)

/** The user's rights on the project; null while none are known. */
export function useMesDroits(projectId: string): MesDroits | null {
  useEffect(() => {
    const release = watchProjectRights(projectId)
    if (!known.has(projectId)) void loadProjectRights(projectId)
    return release
  }, [projectId])
  return useSyncExternalStore(changes.subscribe, () => known.get(projectId) ?? null)
}
