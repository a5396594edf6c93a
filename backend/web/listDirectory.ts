/*
 * Lists one folder for a page that lets the user walk through the disk. Names are read, stripped
 * of those that begin with a dot, sorted as a person would count, and then looked up one by one
 * for their kind. On Windows an empty path gives the drives instead, elsewhere the home folder.
 */
import { existsSync, readdirSync, statSync } from "node:fs"
import { homedir } from "node:os"
import { dirname, isAbsolute, join } from "node:path"
import { Refusal } from "#backend/http/refusal.ts"

interface Listing {
  items: { name: string; path: string; isDirectory: boolean; isFile: boolean }[]
  canGoUp: boolean
  parentPath: string
}

/** Where one starts: the drives of Windows, elsewhere the user's own folder. */
const ROOT = "__ROOT__"

/** One folder of this computer, without what the system hides. */
export function listDirectory(path: string, showFiles: boolean): Listing {
  if (path === "" && process.platform === "win32") return listDrives()
  const folder = path || homedir()
  // A relative path would depend on the folder the process was started in.
  if (!isAbsolute(folder)) throw new Refusal(422)
  const parent = dirname(folder)
  // The top is its own parent: `dirname("/")` is `/`, and `dirname("C:\\")` is `C:\`.
  const isTop = parent === folder
  return {
    items: readNames(folder)
      .filter((name) => !name.startsWith("."))
      .toSorted(new Intl.Collator("fr", { numeric: true }).compare)
      .flatMap((name) => {
        const item = join(folder, name)
        // Links are followed, so a link to a folder counts as a folder. What is neither folder nor
        // file, such as a socket, is left out.
        const { isDirectory, isFile } = kindOf(item)
        return isDirectory || (isFile && showFiles) ? [{ name, path: item, isDirectory, isFile }] : []
      }),
    canGoUp: !isTop || process.platform === "win32",
    parentPath: isTop ? ROOT : parent,
  }
}

function readNames(folder: string): string[] {
  try {
    return readdirSync(folder)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT")
      throw new Refusal(404, "Ce dossier n’existe plus.")
    // This also covers a path that names a file rather than a folder.
    throw new Refusal(403, "Ce dossier ne peut pas être lu.")
  }
}

function kindOf(path: string): { isDirectory: boolean; isFile: boolean } {
  try {
    const about = statSync(path)
    return { isDirectory: about.isDirectory(), isFile: about.isFile() }
  } catch {
    // A link that leads nowhere, or where this user may not go.
    return { isDirectory: false, isFile: false }
  }
}

function listDrives(): Listing {
  // Only letters that exist at this moment are kept, so a drive plugged in later shows at the next
  // call.
  const drives = [..."ABCDEFGHIJKLMNOPQRSTUVWXYZ"]
    .map((letter) => `${letter}:\\`)
    .filter((drive) => existsSync(drive))
  return {
    items: drives.map((drive) => ({ name: drive, path: drive, isDirectory: true, isFile: false })),
    canGoUp: false,
    parentPath: ROOT,
  }
}
