import { mkdtempSync, readdirSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { isProcessAlive } from "./isProcessAlive.ts"

/**
 * A folder for a browser that keeps nothing. The process that asks removes it after its browser; the folders of those
 * that ended before they could are removed here.
 */
export function createTemporaryProfile(purpose: string): string {
  const prefix = `orvel-${purpose}-`
  for (const name of readdirSync(tmpdir())) {
    const owner = name.startsWith(prefix) && Number.parseInt(name.slice(prefix.length), 10)
    if (owner && !isProcessAlive(owner)) removeProfile(join(tmpdir(), name))
  }
  return mkdtempSync(join(tmpdir(), `${prefix}${process.pid}-`))
}

export function removeProfile(folder: string): void {
  try {
    rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 })
  } catch {
    // Another one is at it, or the system still holds a file: the next browser tries again.
  }
}
