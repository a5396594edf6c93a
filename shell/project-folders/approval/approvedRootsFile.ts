import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs"
import { dirname, isAbsolute } from "node:path"
import type { ProtectedStorage } from "#runtime/desktopRuntime.ts"

/** The folders approved for each project, by its identifier. */
export type ApprovedRoots = Map<string, string[]>

export interface ApprovedRootsFile {
  read(): ApprovedRoots
  write(roots: ApprovedRoots): void
}

/** Synchronous, so that two changes never mix: the file is tiny. */
export function createApprovedRootsFile(path: () => string, storage: ProtectedStorage): ApprovedRootsFile {
  return {
    // A doubtful file opens no folder.
    read() {
      try {
        const bytes = readFileSync(path())
        const text = storage.isAvailable() ? storage.decrypt(bytes) : bytes.toString("utf8")
        return valider(JSON.parse(text))
      } catch {
        return new Map()
      }
    },
    write(roots) {
      const text = JSON.stringify({ version: 1, projets: Object.fromEntries(roots) })
      const target = path()
      const draft = `${target}.${process.pid}.tmp`
      mkdirSync(dirname(target), { recursive: true })
      try {
        const bytes = storage.isAvailable() ? storage.encrypt(text) : text
        writeFileSync(draft, bytes, { mode: 0o600, flush: true })
        renameSync(draft, target)
      } catch (error) {
        rmSync(draft, { force: true })
        throw error
      }
    },
  }
}

/** All or nothing: one entry that is no approval casts doubt on the others. */
function valider(value: unknown): ApprovedRoots {
  const { version, projets } = (value ?? {}) as Record<string, unknown>
  if (version !== 1 || typeof projets !== "object" || !projets || Array.isArray(projets)) return new Map()
  const projects = Object.entries(projets)
  const areApprovals = projects.every(
    ([id, roots]) => id.trim() !== "" && Array.isArray(roots) && roots.every(isRoot),
  )
  return new Map(areApprovals ? projects : [])
}

function isRoot(value: unknown): boolean {
  return typeof value === "string" && isAbsolute(value)
}
