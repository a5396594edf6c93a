import { createHash, randomUUID } from "node:crypto"
import {
  createReadStream,
  existsSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from "node:fs"
import { copyFile, open, readdir } from "node:fs/promises"
import { dirname, join } from "node:path"
import { Readable } from "node:stream"
import type { Database } from "./database.ts"
import { syncToDisk } from "./syncToDisk.ts"

/** A file as a record names it. The record keeps the file alive: it goes with the last record that names it. */
export interface StoredFile {
  name: string
  type: string
  size: number
  sha256: string
}

/** A file in memory, as it is made or read. */
export interface FileContent {
  name: string
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

/** A kept file on its way out, which takes no memory however large it is. */
export interface FileStream {
  name: string
  type: string
  size: number
  bytes: ReadableStream<Uint8Array<ArrayBuffer>>
}

/** A file without a record is kept this long, for the call that saved it and is about to name it. */
const GRACE_MS = 10 * 60_000

/** Files under the name of their own content: the same bytes are kept once, and are never written over. */
export class FileStore {
  readonly #folder: string
  readonly #drafts: string
  readonly #database: Database
  readonly #now: () => Date

  constructor(folder: string, database: Database, now: () => Date) {
    this.#folder = folder
    this.#drafts = join(folder, "drafts")
    this.#database = database
    this.#now = now
    mkdirSync(this.#drafts, { recursive: true, mode: 0o700 })
  }

  /** On the disk when it returns. */
  save({ name, type, bytes }: FileContent): StoredFile {
    const sha256 = createHash("sha256").update(bytes).digest("hex")
    if (!this.#has(sha256)) {
      const draft = this.#newDraft()
      writeFileSync(draft, bytes, { mode: 0o600, flush: true })
      this.#keep(draft, sha256)
    }
    return { name, type, size: bytes.length, sha256 }
  }

  /** Saves a file as it arrives, piece by piece. */
  async receive(name: string, type: string, pieces: AsyncIterable<Uint8Array>): Promise<StoredFile> {
    const draft = this.#newDraft()
    const hash = createHash("sha256")
    let size = 0
    try {
      await using file = await open(draft, "wx", 0o600)
      for await (const piece of pieces) {
        hash.update(piece)
        size += piece.length
        await file.appendFile(piece)
      }
      await file.sync()
    } catch (error) {
      rmSync(draft, { force: true })
      throw error
    }
    const sha256 = hash.digest("hex")
    if (this.#has(sha256)) rmSync(draft)
    else this.#keep(draft, sha256)
    return { name, type, size, sha256 }
  }

  read({ name, type, sha256 }: StoredFile): FileContent {
    return { name, type, bytes: readFileSync(this.#path(sha256)) }
  }

  open({ name, type, size, sha256 }: StoredFile): FileStream {
    const stream = createReadStream("", { fd: openSync(this.#path(sha256), "r") })
    return { name, type, size, bytes: Readable.toWeb(stream) as FileStream["bytes"] }
  }

  /** Gives it a place of its own on the disk as well, for what reaches files by their paths. */
  async copyTo({ sha256 }: StoredFile, path: string): Promise<void> {
    await copyFile(this.#path(sha256), path)
    await using copy = await open(path, "r+")
    await copy.sync()
  }

  /** Removes what no record names: files whose last record went, of refused calls, or cut by a sudden end. */
  async removeUnused(): Promise<void> {
    for (const folder of await readdir(this.#folder))
      for (const name of await readdir(join(this.#folder, folder))) {
        const path = join(this.#folder, folder, name)
        // Between the look and the removal, nothing may name the file.
        if (!this.#isUsed(name) && !this.#isRecent(path)) rmSync(path, { force: true })
      }
  }

  #isUsed(sha256: string): boolean {
    return !!this.#database.statement("SELECT 1 FROM file_use WHERE sha256 = ?").get(sha256)
  }

  #isRecent(path: string): boolean {
    const about = statSync(path, { throwIfNoEntry: false })
    return !!about && this.#now().getTime() - about.mtimeMs < GRACE_MS
  }

  /** Whether the file is there already; it then gets the time to be named again. */
  #has(sha256: string): boolean {
    const path = this.#path(sha256)
    if (!existsSync(path)) return false
    utimesSync(path, this.#now(), this.#now())
    return true
  }

  #keep(draft: string, sha256: string): void {
    const path = this.#path(sha256)
    if (mkdirSync(dirname(path), { recursive: true, mode: 0o700 })) syncToDisk(this.#folder)
    renameSync(draft, path)
    syncToDisk(dirname(path))
  }

  #newDraft(): string {
    return join(this.#drafts, randomUUID())
  }

  #path(sha256: string): string {
    return join(this.#folder, sha256.slice(0, 2), sha256)
  }
}
