import { createHash } from "node:crypto"
import {
  closeSync,
  existsSync,
  fsyncSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from "node:fs"
import { dirname, join } from "node:path"
import type { Database } from "./database.ts"

/** A file as a record names it. The record keeps the file alive: it goes with the last record that names it. */
export interface StoredFile {
  name: string
  type: string
  size: number
  sha256: string
}

/** A file as it is received, made or sent. */
export interface FileContent {
  name: string
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

/** A file without a record is kept this long, for the call that saved it and is about to name it. */
const GRACE_MS = 10 * 60_000

/** Files under the name of their own content: the same bytes are kept once, and are never written over. */
export class FileStore {
  readonly #folder: string
  readonly #database: Database
  readonly #now: () => Date

  constructor(folder: string, database: Database, now: () => Date) {
    this.#folder = folder
    this.#database = database
    this.#now = now
  }

  /** On the disk when it returns. */
  save({ name, type, bytes }: FileContent): StoredFile {
    const sha256 = createHash("sha256").update(bytes).digest("hex")
    const path = this.#path(sha256)
    if (existsSync(path)) utimesSync(path, this.#now(), this.#now())
    else writeDurably(path, bytes)
    return { name, type, size: bytes.length, sha256 }
  }

  read({ name, type, sha256 }: StoredFile): FileContent {
    return { name, type, bytes: readFileSync(this.#path(sha256)) }
  }

  /** Removes from the disk the files that no record names any more. */
  removeReleased(): void {
    const released = this.#database
      .statement("SELECT sha256, sha256 IN (SELECT sha256 FROM file_use) AS used FROM released_file")
      .all()
    for (const { sha256, used } of released) {
      const path = this.#path(String(sha256))
      if (!used && !this.#discard(path)) continue
      this.#database.statement("DELETE FROM released_file WHERE sha256 = ?").run(sha256!)
    }
  }

  /** False when the file must wait: it was just saved, or is being read. */
  #discard(path: string): boolean {
    try {
      const about = statSync(path, { throwIfNoEntry: false })
      if (about && this.#now().getTime() - about.mtimeMs < GRACE_MS) return false
      rmSync(path, { force: true })
      return true
    } catch {
      return false
    }
  }

  #path(sha256: string): string {
    return join(this.#folder, sha256.slice(0, 2), sha256)
  }
}

function writeDurably(path: string, bytes: Uint8Array): void {
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 })
  const draft = `${path}.${process.pid}.part`
  const file = openSync(draft, "w", 0o600)
  try {
    writeFileSync(file, bytes)
    fsyncSync(file)
  } finally {
    closeSync(file)
  }
  renameSync(draft, path)
}
