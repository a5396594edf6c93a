import type { DatabaseSync } from "node:sqlite"
import { type AnyTable, createTable } from "./recordTable.ts"

/** A new table of records, statements, or a change that needs code. */
export type Migration = AnyTable | string | ((database: DatabaseSync) => void)

export interface Schema {
  name: string
  schema?: Migration[]
}

/** Brings the database to the state that this version of the application expects, all or nothing. */
export function migrate(database: DatabaseSync, schemas: Schema[]): void {
  database.exec(
    "CREATE TABLE IF NOT EXISTS migration (family TEXT PRIMARY KEY, applied INTEGER NOT NULL) STRICT",
  )
  const applied = new Map(
    database
      .prepare("SELECT family, applied FROM migration")
      .all()
      .map((row) => [row.family, Number(row.applied)]),
  )
  for (const { name, schema = [] } of schemas) {
    const done = applied.get(name) ?? 0
    if (done === schema.length) continue
    if (done > schema.length) throw new Error("orvel.db was written by a newer version of the application.")
    for (const step of schema.slice(done)) apply(database, step)
    database.prepare("INSERT OR REPLACE INTO migration VALUES (?, ?)").run(name, schema.length)
  }
}

function apply(database: DatabaseSync, step: Migration): void {
  if (typeof step === "function") step(database)
  else database.exec(typeof step === "string" ? step : createTable(step))
}

export function tablesIn(schemas: Schema[]): AnyTable[] {
  return schemas.flatMap(({ schema = [] }) => schema.filter((step) => typeof step === "object"))
}
