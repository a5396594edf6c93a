import { localStore } from "./safeStorage.ts"

/** Whose values the per-firm keys hold: the signed-in user within a firm. */
export interface KeyScope {
  userId: string
  tenantId: string
}

let scope: KeyScope = { userId: "local-owner", tenantId: "local" }

export function setKeyScope({
  userId,
  tenantId,
}: {
  userId?: string | null
  tenantId?: string | null
}): void {
  scope = { userId: userId || "inconnu", tenantId: tenantId || "inconnu" }
}

export function tenantKey(key: string): string {
  return `orvel:${scope.tenantId}:${scope.userId}:${key}`
}

export function tenantGet(key: string): string | null {
  return localStore.get(tenantKey(key))
}

/** `null` and the empty text remove the key. */
export function tenantSet(key: string, value: string | null): void {
  localStore.set(tenantKey(key), value || null)
}
