import { expect, test } from "vitest"
import { createProtectedStorage, type Keychain } from "./protectedStorage.ts"

function memoryKeychain(): Keychain {
  let secret: string | null = null
  return {
    read: () => secret,
    write(written) {
      secret = written
    },
  }
}

test("what one run protects, another reads with the same keychain and nobody without it", () => {
  const keychain = memoryKeychain()
  const bytes = createProtectedStorage(keychain).encrypt("jeton d’accès")
  expect(bytes.toString("latin1")).not.toContain("jeton")
  expect(createProtectedStorage(keychain).decrypt(bytes)).toBe("jeton d’accès")

  expect(() => createProtectedStorage(memoryKeychain()).decrypt(bytes)).toThrow()
  // The last byte belongs to the encrypted content, so one flipped bit must fail the
  // authentication when decrypting.
  bytes[bytes.length - 1]! ^= 1
  expect(() => createProtectedStorage(keychain).decrypt(bytes)).toThrow()
})

test("a locked keychain is unavailable, and its key is never replaced", () => {
  const written: string[] = []
  const storage = createProtectedStorage({
    read() {
      throw new Error("verrouillé")
    },
    write: (secret) => void written.push(secret),
  })
  // The same failed read is a plain false here, while `encrypt` lets the error through.
  expect(storage.isAvailable()).toBe(false)
  expect(() => storage.encrypt("texte")).toThrow("verrouillé")
  expect(written).toEqual([])
})
