import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto"
import { createRequire } from "node:module"
import type * as Keyring from "@napi-rs/keyring"
import type { ProtectedStorage } from "../desktopRuntime.ts"

/** Where the system keeps a secret for its user. Both throw when the machine has none or it stays locked. */
export interface Keychain {
  read(): string | null
  write(secret: string): void
}

const CIPHER = "aes-256-gcm"
const KEY_BYTES = 32
const NONCE_BYTES = 12
const SEAL_BYTES = 16

/** The keychain keeps one random key; what it protects can then be of any size and lie in ordinary files. */
export function createProtectedStorage(keychain: Keychain): ProtectedStorage {
  let known: Buffer | null = null

  function key(): Buffer {
    if (known) return known
    const kept = keychain.read()
    const found = kept === null ? randomBytes(KEY_BYTES) : Buffer.from(kept, "base64")
    if (found.length !== KEY_BYTES)
      throw new Error("La clé d’Orvel dans le trousseau du système est illisible.")
    if (kept === null) keychain.write(found.toString("base64"))
    known = found
    return found
  }

  return {
    isAvailable() {
      try {
        return key().length > 0
      } catch {
        return false
      }
    },
    encrypt(text) {
      const nonce = randomBytes(NONCE_BYTES)
      const cipher = createCipheriv(CIPHER, key(), nonce)
      const content = Buffer.concat([cipher.update(text, "utf8"), cipher.final()])
      return Buffer.concat([nonce, cipher.getAuthTag(), content])
    },
    decrypt(bytes) {
      const content = bytes.subarray(NONCE_BYTES + SEAL_BYTES)
      const decipher = createDecipheriv(CIPHER, key(), bytes.subarray(0, NONCE_BYTES), {
        authTagLength: SEAL_BYTES,
      })
      decipher.setAuthTag(bytes.subarray(NONCE_BYTES, NONCE_BYTES + SEAL_BYTES))
      return Buffer.concat([decipher.update(content), decipher.final()]).toString("utf8")
    },
  }
}

export function systemKeychain(): Keychain {
  // Native and seldom needed at once: loaded with the first secret.
  const entry = () => {
    const { Entry } = createRequire(import.meta.url)("@napi-rs/keyring") as typeof Keyring
    // Linux's other store forgets everything when the machine restarts.
    return new Entry("Orvel", "protection-des-donnees", { linux: { store: "secret-service" } })
  }
  return {
    read: () => entry().getPassword(),
    write: (secret) => entry().setPassword(secret),
  }
}
