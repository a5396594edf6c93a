import { type Dirent, readdirSync, realpathSync, type Stats, statSync } from "node:fs"
import { basename, isAbsolute, join, relative, sep } from "node:path"

export interface DocumentFile {
  /** How the user and the agent call it: its folder's name, then its path in it. Nothing else can be read. */
  name: string
  /** Its real path. */
  path: string
  size: number
  modified: number
  /** Given with the user's message, wherever it lies. */
  isAttached: boolean
}

/** What one turn may read. */
export interface Reach {
  /** Absolute folders, searched with all that is under them. */
  folders: string[]
  /** Files that the user attached. */
  files: string[]
}

const MAX_FILES = 20_000
const IGNORED = new Set(["node_modules", "$RECYCLE.BIN", "System Volume Information"])

/** The files within reach, by real path: a link that leads out of the folders is not followed. */
export function listDocuments({ folders, files }: Reach): DocumentFile[] {
  const found = new Map<string, DocumentFile>()
  const visited = new Set<string>()
  const roots = folders.flatMap((folder) => realPath(folder) ?? [])

  const keep = (path: string, name: string, about: Stats, isAttached = false) => {
    if (about.isFile() && !found.has(path))
      found.set(path, { name, path, size: about.size, modified: about.mtimeMs, isAttached })
  }
  const visit = (folder: string, name: string) => {
    if (visited.has(folder)) return
    visited.add(folder)
    for (const entry of entriesOf(folder)) {
      if (found.size >= MAX_FILES) return
      if (isIgnored(entry.name)) continue
      const path = entry.isSymbolicLink() ? realPath(join(folder, entry.name)) : join(folder, entry.name)
      if (!path || (entry.isSymbolicLink() && !roots.some((root) => isUnder(path, root)))) continue
      const about = statSync(path, { throwIfNoEntry: false })
      const entryName = `${name}/${entry.name}`
      if (about?.isDirectory()) visit(path, entryName)
      else if (about) keep(path, entryName, about)
    }
  }

  for (const [index, file] of files.entries()) {
    const path = realPath(file)
    if (path) keep(path, distinctName(file, files.slice(0, index)), statSync(path), true)
  }
  for (const [index, root] of roots.entries()) visit(root, distinctName(root, roots.slice(0, index)))
  return [...found.values()]
}

/** Two folders or attached files of the same name are told apart. */
function distinctName(path: string, earlier: string[]): string {
  const name = basename(path) || path
  const namesakes = earlier.filter((other) => basename(other) === name).length
  return namesakes === 0 ? name : `${name} (${namesakes + 1})`
}

function entriesOf(folder: string): Dirent[] {
  try {
    return readdirSync(folder, { withFileTypes: true })
  } catch {
    return []
  }
}

/** Hidden files, and the lock files that office programs leave beside an open document. */
function isIgnored(name: string): boolean {
  return name.startsWith(".") || name.startsWith("~$") || IGNORED.has(name)
}

function realPath(path: string): string | undefined {
  try {
    return isAbsolute(path) ? realpathSync.native(path) : undefined
  } catch {
    return undefined
  }
}

function isUnder(path: string, root: string): boolean {
  const way = relative(root, path)
  return way !== ".." && !way.startsWith(`..${sep}`) && !isAbsolute(way)
}
