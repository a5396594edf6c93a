import { closeSync, lstatSync, openSync, renameSync, rmSync } from "node:fs"
import { link } from "node:fs/promises"
import { join, parse } from "node:path"
import { exists } from "../realPath.ts"

/**
 * Gives a complete file its name; false when the name is taken, even by a file born a moment ago. The temporary name is
 * the caller's to remove.
 */
export async function publierSansEcraser(temporaire: string, cible: string): Promise<boolean> {
  for (const path of sameLookingPaths(cible).slice(1)) if (await exists(path)) return false
  try {
    await link(temporaire, cible)
    return true
  } catch (error) {
    if (isAlreadyThere(error)) return false
    // Memory sticks and some shared disks know no links. If something else is wrong, this fails as well, and says what.
    return publishByReservation(temporaire, cible)
  }
}

/**
 * A path, then those that a user could not tell from it: an accent is written in one character or in two, and many disks
 * keep both side by side.
 */
export function sameLookingPaths(path: string): string[] {
  const { dir, base } = parse(path)
  const names = new Set([base, base.normalize("NFC"), base.normalize("NFD")])
  return [...names].map((name) => join(dir, name))
}

/**
 * Takes the name with an empty file, then puts the complete one in its place. All at once: nothing of ours comes between,
 * and other programs hardly can.
 */
function publishByReservation(temporaire: string, cible: string): boolean {
  try {
    closeSync(openSync(cible, "wx", 0o600))
  } catch (error) {
    if (isAlreadyThere(error)) return false
    throw error
  }
  if (lstatSync(cible).size > 0) return false
  try {
    renameSync(temporaire, cible)
    return true
  } catch (error) {
    rmSync(cible, { force: true })
    throw error
  }
}

function isAlreadyThere(error: unknown): boolean {
  return (error as NodeJS.ErrnoException).code === "EEXIST"
}
