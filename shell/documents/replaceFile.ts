import { randomBytes } from "node:crypto"
import { open, realpath, rename, rm, stat } from "node:fs/promises"
import { dirname, join } from "node:path"

/** Writes a file whole or not at all: the one that it replaces survives a full disk and a crash. */
export async function replaceFile(path: string, bytes: Uint8Array): Promise<void> {
  const target = await realpath(path).catch(() => path)
  const previous = await stat(target).catch(() => null)
  const draft = join(dirname(target), `.orvel-${randomBytes(6).toString("hex")}.tmp`)
  const handle = await open(draft, "wx")
  try {
    try {
      await handle.writeFile(bytes)
      // Colleagues keep the access that they had to a shared file. Some network folders know nothing of rights.
      if (previous) await handle.chmod(previous.mode).catch(() => {})
      await handle.sync()
    } finally {
      await handle.close()
    }
    await rename(draft, target)
  } catch (error) {
    await rm(draft, { force: true })
    throw error
  }
}
