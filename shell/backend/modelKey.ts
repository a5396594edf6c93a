import { readFileSync } from "node:fs"
import { join } from "node:path"
import type { ProtectedStorage } from "#runtime/desktopRuntime.ts"

const PRINTABLE_LINE = /^[\x20-\x7e]+\r?\n?$/

/** The user's own model key, empty when there is none. */
export function readAnthropicKey(
  inherited: NodeJS.ProcessEnv,
  userDataFolder: string,
  protectedStorage: ProtectedStorage,
): string {
  if (inherited.ANTHROPIC_API_KEY) return inherited.ANTHROPIC_API_KEY
  try {
    const bytes = readFileSync(join(userDataFolder, "anthropic.key"))
    return decrypt(bytes, protectedStorage) ?? plainText(bytes)
  } catch {
    return ""
  }
}

function decrypt(bytes: Buffer, protectedStorage: ProtectedStorage): string | null {
  try {
    return protectedStorage.isAvailable() ? protectedStorage.decrypt(bytes) : null
  } catch {
    return null
  }
}

/** An encrypted key that this machine cannot open is no key. */
function plainText(bytes: Buffer): string {
  const text = bytes.toString("latin1")
  return PRINTABLE_LINE.test(text) ? text : ""
}
