import {
  createHostedAuth,
  type HostedAuth,
  type HostedAuthOptions,
} from "#interface/foundation/access/hostedAuth.ts"
import { safeStorage, type SafeStorage } from "#interface/foundation/storage/safeStorage.ts"
import type { IdentityService } from "./identityService.ts"

/** A storage in memory: what two windows of one computer, or a restart, share. */
export function memoryStorage(): SafeStorage {
  const stored = new Map<string, string>()
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
    removeItem: (key: string) => void stored.delete(key),
  }
  return safeStorage(() => storage as unknown as Storage)
}

/** The hosted sign-in of one page, against the stand-in. */
export function openHostedPage(
  service: IdentityService,
  options: Partial<HostedAuthOptions> = {},
): HostedAuth {
  return createHostedAuth({
    identityUrl: service.url,
    identityAnonymousToken: service.anonymousToken,
    storage: memoryStorage(),
    fetch,
    networkBack: () => new Promise((resolve) => setTimeout(resolve, 50)),
    mailSession: async () => undefined,
    sessionChanged: () => undefined,
    sessionEnded: () => undefined,
    ...options,
  })
}
