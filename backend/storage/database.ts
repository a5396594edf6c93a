import { DatabaseSync, type StatementSync } from "node:sqlite"
import { migrate, type Schema, tablesIn } from "./migrations.ts"
import { serviceSchema } from "./serviceSchema.ts"

/** The one connection to `orvel.db`. It is synchronous: between two awaits, nothing else reads or writes. */
export class Database {
  readonly #connection: DatabaseSync
  readonly #statements = new Map<string, StatementSync>()
  /** The tables whose rows may belong to a project. */
  readonly projectTables: string[]

  constructor(file: string, families: Schema[]) {
    this.#connection = new DatabaseSync(file)
    // FULL: an answered write is on the disk, and outlives a power cut as well as a kill.
    this.#connection.exec("PRAGMA busy_timeout = 5000; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL")
    this.transaction(() => migrate(this.#connection, [serviceSchema, ...families]))
    this.projectTables = ["creation", "job", ...tablesIn(families).map(({ name }) => name)]
  }

  /** The prepared statement, kept for the next time. The text holds no value: those are bound. */
  statement(sql: string): StatementSync {
    let statement = this.#statements.get(sql)
    if (!statement) this.#statements.set(sql, (statement = this.#connection.prepare(sql)))
    return statement
  }

  /** All of the work's writes or none. Inside another transaction, the work is part of that one. */
  transaction<Result>(work: () => Result): Result {
    if (this.#connection.isTransaction) return work()
    this.#connection.exec("BEGIN IMMEDIATE")
    try {
      const result = work()
      this.#connection.exec("COMMIT")
      return result
    } catch (error) {
      if (this.#connection.isTransaction) this.#connection.exec("ROLLBACK")
      throw error
    }
  }

  close(): void {
    this.#connection.close()
  }
}
