import { randomBytes } from "node:crypto"
import { constants, copyFile, open, rm } from "node:fs/promises"
import { join } from "node:path"
import { pipeline } from "node:stream/promises"

/** The largest document written from outside: on a slow disk, the whole of it waits in memory. */
export const OCTETS_MAX = 96 * 1024 * 1024

/** A file under a name of its own, in the folder where it will get its real one. To flush before it does. */
export function ecrireTemporaire(dossier: string, contenu: AsyncIterable<Uint8Array>): Promise<string> {
  return create(dossier, async (path) => {
    const file = await open(path, "wx", 0o600)
    try {
      await pipeline(contenu, file.createWriteStream({ highWaterMark: OCTETS_MAX }))
    } finally {
      // After a failure too, the last write must be over before the file is removed.
      await file.close()
    }
  })
}

/** Resolves once the disk itself holds the file. */
export async function viderSurDisque(path: string): Promise<void> {
  const file = await open(path, "r+")
  try {
    await file.sync()
  } finally {
    await file.close()
  }
}

/** A copy of a file under such a name, made by the system. */
export function copierTemporaire(dossier: string, source: string): Promise<string> {
  return create(dossier, (path) =>
    copyFile(source, path, constants.COPYFILE_EXCL | constants.COPYFILE_FICLONE),
  )
}

export async function retirerTemporaire(path: string): Promise<void> {
  // What cannot be removed, on a disk just pulled out for one, changes nothing to what was done.
  await rm(path, { force: true, maxRetries: 3 }).catch(() => undefined)
}

async function create(dossier: string, write: (path: string) => Promise<void>): Promise<string> {
  const path = join(dossier, `.orvel-${randomBytes(8).toString("hex")}.part`)
  try {
    await write(path)
    return path
  } catch (error) {
    await retirerTemporaire(path)
    throw error
  }
}
