import { posix, win32 } from "node:path"
import { fileURLToPath } from "node:url"
import type { DesktopRuntime } from "#runtime/desktopRuntime.ts"

/** Bounds what a page born from a local file may read through `file:` addresses. */
export interface FileGuard {
  autorise(address: string): boolean
  /** Makes one more file readable, until the answered function is called. */
  permettre(file: string): () => void
  brancher(runtime: DesktopRuntime, signaler: (address: string, resourceType: string) => void): void
}

export function creerGardeFichiers(options: { racine: string; plateforme?: NodeJS.Platform }): FileGuard {
  const { racine, plateforme = process.platform } = options
  const path = pathRules(plateforme)
  if (!path.isAbsolute(racine)) throw new Error("garde des fichiers locaux : racine absolue requise")

  const fold = (file: string) => (plateforme === "win32" ? file.toLowerCase() : file)
  const insideRoot = fold(path.join(path.resolve(racine), path.sep))
  const announced = new Map<string, number>()

  function autorise(address: string): boolean {
    const file = cheminDeLAdresse(address, plateforme)
    if (file === null) return false
    const folded = fold(file)
    return (folded.startsWith(insideRoot) && folded !== insideRoot) || announced.has(folded)
  }

  return {
    autorise,
    permettre(file) {
      const folded = fold(path.resolve(file))
      announced.set(folded, (announced.get(folded) ?? 0) + 1)
      let inForce = true
      return () => {
        if (!inForce) return
        inForce = false
        const remaining = announced.get(folded)! - 1
        if (remaining === 0) announced.delete(folded)
        else announced.set(folded, remaining)
      }
    },
    brancher(runtime, signaler) {
      runtime.guardFileRequests({ allows: autorise, refused: signaler })
    },
  }
}

/**
 * The local path that a `file:` address designates, normalised. Symbolic links stay as they are: the installed
 * interface may lie inside an archive that the file system cannot resolve.
 */
export function cheminDeLAdresse(
  address: string,
  plateforme: NodeJS.Platform = process.platform,
): string | null {
  try {
    const file = fileURLToPath(address, { windows: plateforme === "win32" })
    return file.includes("\0") ? null : pathRules(plateforme).resolve(file)
  } catch {
    return null
  }
}

function pathRules(plateforme: NodeJS.Platform) {
  return plateforme === "win32" ? win32 : posix
}
