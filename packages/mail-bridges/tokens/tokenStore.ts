import { createCipheriv, createDecipheriv, createHash, randomBytes } from "node:crypto"
import { readFileSync, renameSync, writeFileSync } from "node:fs"

/** Values kept under a key in one encrypted file. */
export interface TokenStore {
  get(key: string): unknown
  set(key: string, value: unknown): void
  delete(key: string): void
}

const ALGORITHM = "aes-256-gcm"
const NONCE_BYTES = 12
const SEAL_BYTES = 16

/** The same machine always derives the same key, so that it is never written anywhere. */
export function getStoreKey(label: string, machineIdentifier: string): string {
  return createHash("sha256")
    .update(label + machineIdentifier)
    .digest("hex")
    .slice(0, 32)
}

/** Opens the file, and asks for its key, at the first use only. */
export function openTokenStore(file: string, readKey: () => string, log: (line: string) => void): TokenStore {
  let opened: { key: string; values: ReadonlyMap<string, unknown> } | null = null

  function open() {
    if (opened) return opened
    try {
      const key = readKey()
      opened = { key, values: readValues(file, key, log) }
      return opened
    } catch (error) {
      log(`[mail] ${file} ne s’ouvre pas : ${String(error)}`)
      throw new Error("La messagerie n'est pas disponible dans cette installation.", { cause: error })
    }
  }

  function replace(values: ReadonlyMap<string, unknown>): void {
    const { key } = open()
    // A power cut leaves either the former file or the new one, whole.
    const written = `${file}.nouveau`
    writeFileSync(written, seal(JSON.stringify(Object.fromEntries(values)), key), {
      mode: 0o600,
      flush: true,
    })
    renameSync(written, file)
    opened = { key, values }
  }

  return {
    get: (name) => open().values.get(name),
    set: (name, value) => replace(new Map(open().values).set(name, value)),
    delete(name) {
      const values = new Map(open().values)
      if (values.delete(name)) replace(values)
    },
  }
}

function readValues(file: string, key: string, log: (line: string) => void): ReadonlyMap<string, unknown> {
  const content = readExisting(file)
  if (!content) return new Map()
  try {
    return new Map(Object.entries(JSON.parse(unseal(content, key))))
  } catch {
    // Damaged, or brought from another machine: nobody can read it any more, and it must not bar new connections.
    renameSync(file, `${file}.illisible`)
    log(`[mail] ${file} illisible, mis de côté : les messageries sont à reconnecter`)
    return new Map()
  }
}

function readExisting(file: string): Buffer | null {
  try {
    return readFileSync(file)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return null
    throw error
  }
}

function seal(text: string, key: string): Buffer {
  const nonce = randomBytes(NONCE_BYTES)
  const cipher = createCipheriv(ALGORITHM, key, nonce)
  const sealed = Buffer.concat([cipher.update(text, "utf8"), cipher.final()])
  return Buffer.concat([nonce, cipher.getAuthTag(), sealed])
}

function unseal(content: Buffer, key: string): string {
  const nonce = content.subarray(0, NONCE_BYTES)
  const decipher = createDecipheriv(ALGORITHM, key, nonce, { authTagLength: SEAL_BYTES })
  decipher.setAuthTag(content.subarray(NONCE_BYTES, NONCE_BYTES + SEAL_BYTES))
  return (
    decipher.update(content.subarray(NONCE_BYTES + SEAL_BYTES), undefined, "utf8") + decipher.final("utf8")
  )
}
