import type { DatabaseSync } from "node:sqlite"
import { type AnyTable, createTable } from "./recordTable.ts"

/** A new table of records, statements, or a change that needs code. */
export type Migration = AnyTable | string | ((database: DatabaseSync) => void)

export interface Schema {
  name: string
  schema?: Migration[]
}

const NEWER = `Vos données ont été enregistrées par une version plus récente de Orvel : installez-la pour les ouvrir.`

/** Whether the database holds data that an earlier version left, and that `migrate` is about to change. */
export function isBehind(database: DatabaseSync, schemas: Schema[]): boolean {
  const applied = stepsApplied(database)
  return applied.size > 0 && schemas.some(({ name, schema = [] }) => schema.length > (applied.get(name) ?? 0))
}

/** Brings the database to the state that this version of the application expects. To be called in a transaction. */
export function migrate(database: DatabaseSync, schemas: Schema[]): void {
  const applied = stepsApplied(database)
  const known = new Map(schemas.map(({ name, schema = [] }) => [name, schema.length]))
  for (const [name, steps] of applied) if (steps > (known.get(name) ?? 0)) throw new Error(NEWER)
  for (const { name, schema = [] } of schemas) {
    const missing = schema.slice(applied.get(name) ?? 0)
    if (missing.length === 0) continue
    for (const step of missing) apply(database, step)
    database.prepare("INSERT OR REPLACE INTO migration VALUES (?, ?)").run(name, schema.length)
  }
}

function stepsApplied(database: DatabaseSync): Map<string, number> {
  database.exec(
    "CREATE TABLE IF NOT EXISTS migration (family TEXT PRIMARY KEY, applied INTEGER NOT NULL) STRICT",
  )
  const rows = database.prepare("SELECT family, applied FROM migration").all()
  return new Map(rows.map(({ family, applied }) => [String(family), Number(applied)]))
}

function apply(database: DatabaseSync, step: Migration): void {
  if (typeof step === "function") step(database)
  else database.exec(typeof step === "string" ? step : createTable(step))
}

export function tablesIn(schemas: Schema[]): AnyTable[] {
  return schemas.flatMap(({ schema = [] }) => schema.filter((step) => typeof step === "object"))
}
