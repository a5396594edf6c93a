import type { ProtectedStorage } from "#runtime/desktopRuntime.ts"
import type { TokenStore } from "./tokenStore.ts"

interface VaultEntry {
  readonly vault: 1
  readonly ciphertext: string
}

/** A store whose values only the user's keychain can read. Without a keychain it neither reads nor writes. */
export interface TokenVault extends TokenStore {
  /** Fails when the keychain would refuse a value, or keep it in the clear. */
  requireVault(): void
}

export function tokenVault(store: TokenStore, keychain: ProtectedStorage): TokenVault {
  function requireVault(): void {
    if (!keychain.isAvailable()) {
      throw new Error(
        "Le coffre sécurisé du système est indisponible. Déverrouillez-le pour connecter votre messagerie.",
      )
    }
  }

  function set(key: string, value: unknown): void {
    requireVault()
    const text = JSON.stringify(value)
    const encrypted = keychain.encrypt(text)
    if (keychain.decrypt(encrypted) !== text) {
      throw new Error("Vérification du coffre de la messagerie impossible.")
    }
    store.set(key, { vault: 1, ciphertext: encrypted.toString("base64") } satisfies VaultEntry)
  }

  return {
    get(key) {
      const stored = store.get(key)
      // No keychain is needed to learn that a mailbox was never connected.
      if (stored === undefined) return undefined
      requireVault()
      if (isVaultEntry(stored)) {
        return JSON.parse(keychain.decrypt(Buffer.from(stored.ciphertext, "base64")))
      }
      // Written in the clear by an earlier version.
      set(key, stored)
      return stored
    },
    set,
    requireVault,
    delete: (key) => store.delete(key),
  }
}

function isVaultEntry(value: unknown): value is VaultEntry {
  const entry = value as Partial<VaultEntry> | null
  return entry?.vault === 1 && typeof entry.ciphertext === "string"
}
