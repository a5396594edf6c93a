import { localStore } from "./safeStorage.ts"

function userKey(key: string, userId: string | null | undefined): string {
  return userId ? `${key}:${userId}` : key
}

/** A value of the signed-in user. One kept before values had an owner goes to the first user who reads it. */
export function userGet(key: string, userId: string | null | undefined): string | null {
  const own = localStore.get(userKey(key, userId))
  if (own !== null || !userId) return own
  const unowned = localStore.get(key)
  if (unowned !== null && localStore.set(userKey(key, userId), unowned)) localStore.set(key, null)
  return unowned
}

export function userSet(key: string, userId: string | null | undefined, value: string): void {
  localStore.set(userKey(key, userId), value)
}

/** Whether the page can read what it kept; never true where the browser refuses its storage. */
export function storageUsable(): boolean {
  try {
    window.localStorage.getItem("orvel_sonde")
    return true
  } catch {
    return false
  }
}
