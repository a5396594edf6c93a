import { lstat } from "node:fs/promises"
import { dirname, join, resolve } from "node:path"
import { exists, reel, sousRacine } from "../realPath.ts"

/**
 * The folder that the user asked for, its existing part in its real form; null outside the root. `racine` is a real
 * path, here and below.
 */
export async function sousDossierAutorise(racine: string, demande: string): Promise<string | null> {
  const asked = resolve(demande)
  let existing = asked
  while (!(await exists(existing))) {
    if (dirname(existing) === existing) return null
    existing = dirname(existing)
  }
  // A broken link exists too, and leads nobody knows where.
  const real = await reel(existing).catch(() => null)
  if (real === null || !sousRacine(real, racine)) return null
  return join(real, asked.slice(existing.length))
}

/** Where a file of that name would be written; null when a link stands on the way: no write goes through one. */
export async function cibleSousRacine(racine: string, nom: string): Promise<string | null> {
  const folder = await reel(dirname(join(racine, nom))).catch(() => null)
  if (folder === null || !sousRacine(folder, racine)) return null
  const target = join(folder, nom)
  const present = await lstat(target).catch(() => null)
  return present?.isSymbolicLink() ? null : target
}
