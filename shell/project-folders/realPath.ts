import { lstat, realpath } from "node:fs/promises"
import { sep } from "node:path"

/**
 * The one written form of a path that exists: links resolved, in the letter case of the disk. Paths are compared in this
 * form only, and exactly.
 */
export function reel(path: string): Promise<string> {
  return realpath(path)
}

/** The computer of a network share: « nas » for `\\nas\chantiers`. None for a path of this one. */
export function otherComputerOf(path: string): string | undefined {
  return /^[\\/]{2}([^\\/]+)/.exec(path)?.[1]?.toLowerCase()
}

/** Both in their real form. */
export function sousRacine(chemin: string, racine: string): boolean {
  return chemin === racine || chemin.startsWith(insideOf(racine))
}

/** What the paths of everything in a folder start with. The root of a disk already ends with the separator. */
export function insideOf(folder: string): string {
  return folder.endsWith(sep) ? folder : folder + sep
}

/** Whether anything bears that name, a link that leads nowhere included. */
export function exists(path: string): Promise<boolean> {
  return lstat(path).then(
    () => true,
    () => false,
  )
}
