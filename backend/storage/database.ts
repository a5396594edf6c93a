import { renameSync, rmSync } from "node:fs"
import { DatabaseSync, type StatementSync } from "node:sqlite"
import { foldAccents } from "#common/texts/foldAccents.ts"
import { derive } from "./derived.ts"
import { isBehind, migrate, type Schema, tablesIn } from "./migrations.ts"
import { serviceSchema } from "./serviceSchema.ts"
import { syncToDisk } from "./syncToDisk.ts"

const WHOLE = { begin: "BEGIN IMMEDIATE", keep: "COMMIT", undo: "ROLLBACK" }
const PART = { begin: "SAVEPOINT part", keep: "RELEASE part", undo: "ROLLBACK TO part; RELEASE part" }

/** The one connection to `orvel.db`. It is synchronous: between two awaits, nothing else reads or writes. */
export class Database {
  readonly #connection: DatabaseSync
  readonly #statements = new Map<string, StatementSync>()
  /** The tables whose rows may belong to a project. */
  readonly projectTables: string[]

  constructor(file: string, families: Schema[]) {
    this.#connection = new DatabaseSync(file)
    this.#connection.function("fold", { deterministic: true }, (text) => foldAccents(String(text)))
    // FULL: an answered write is on the disk, and outlives a power cut as well as a kill.
    this.#connection.exec("PRAGMA busy_timeout = 5000; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL")
    const schemas = [serviceSchema, ...families]
    const tables = tablesIn(families)
    if (isBehind(this.#connection, schemas)) this.#copyTo(`${file}.avant-mise-a-jour`)
    this.transaction(() => {
      migrate(this.#connection, schemas)
      derive(this.#connection, tables)
    })
    this.projectTables = ["creation", "job", ...tables.map(({ name }) => name)]
  }

  /** The prepared statement, kept for the next time. The text holds no value: those are bound. */
  statement(sql: string): StatementSync {
    let statement = this.#statements.get(sql)
    if (!statement) this.#statements.set(sql, (statement = this.#connection.prepare(sql)))
    return statement
  }

  /** All of the work's writes or none. Inside another transaction, the work may fail alone. */
  transaction<Result>(work: () => Result): Result {
    const { begin, keep, undo } = this.#connection.isTransaction ? PART : WHOLE
    this.#connection.exec(begin)
    try {
      const result = work()
      if (result instanceof Promise) throw new Error("A transaction waits for nothing.")
      this.#connection.exec(keep)
      return result
    } catch (error) {
      // A full disk may have undone it already.
      if (this.#connection.isTransaction) this.#connection.exec(undo)
      throw error
    }
  }

  close(): void {
    this.#connection.close()
  }

  /** Whole under this name, or not there. */
  #copyTo(file: string): void {
    const draft = `${file}.part`
    rmSync(draft, { force: true })
    this.#connection.prepare("VACUUM INTO ?").run(draft)
    syncToDisk(draft)
    renameSync(draft, file)
  }
}
