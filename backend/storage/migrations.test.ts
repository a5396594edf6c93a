/*
 * Opens the same database file again and again with different schemas, as successive versions of
 * the application would. The first test follows the steps, which are counted and run once; the
 * second follows the search index, which is compared with its declaration at each opening and is
 * no step.
 */
import { existsSync, mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { DatabaseSync } from "node:sqlite"
import { expect, onTestFinished, test } from "vitest"
import { Database } from "./database.ts"
import type { Migration } from "./migrations.ts"
import { Records } from "./records.ts"
import { recordTable } from "./recordTable.ts"

const lots = recordTable<{ name: string; company?: string }>("lot")

test("a database goes forward step by step, whole steps only, and never back", () => {
  const folder = mkdtempSync(join(tmpdir(), "orvel-migrations-"))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const read = (...schema: Migration[]) => {
    const database = new Database(join(folder, "orvel.db"), [{ name: "lots", schema }])
    try {
      const records = new Records(database, "firm", () => new Date())
      // The first opening creates the record; later ones find it as the steps left it.
      if (records.count(lots) === 0) records.create(lots, { name: "toiture" })
      return records.list(lots)[0]!.name
    } finally {
      // Closed even when the reading fails, since the next call opens the same file.
      database.close()
    }
  }
  const upper = `UPDATE lot SET content = json_set(content, '$.name', upper(content ->> 'name'))`
  const suffix = `UPDATE lot SET content = json_set(content, '$.name', (content ->> 'name') || '!')`
  const copy = join(folder, "orvel.db.avant-mise-a-jour")
  expect(read(lots)).toBe("toiture")
  // A new database has no applied steps, hence nothing to copy before the change.
  expect(existsSync(copy)).toBe(false)
  // The second step works and the third fails: the transaction undoes both, and the name is still
  // in lower case on the next reading.
  expect(() => read(lots, upper, "not a statement")).toThrow(/syntax/)
  expect(read(lots)).toBe("toiture")
  expect(read(lots, upper, suffix)).toBe("TOITURE!")
  // Three steps are noted as applied, so none runs; a second run of the last would give
  // "TOITURE!!".
  expect(read(lots, upper, suffix)).toBe("TOITURE!")
  // The copy was taken before the steps ran, so it holds the old name.
  const before = new DatabaseSync(copy, { readOnly: true })
  expect(before.prepare("SELECT content FROM lot").all()).toEqual([{ content: '{"name":"toiture"}' }])
  before.close()
  // Three steps applied against one known: the database is ahead, and opening it is refused.
  expect(() => read(lots)).toThrow(/plus récente/)
})

test("what a table declares to be found by may change at any time, and covers the records of before", () => {
  const folder = mkdtempSync(join(tmpdir(), "orvel-migrations-"))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const find = (declared: Partial<typeof lots>, words: string) => {
    // The schema keeps its single step whatever is declared, so a change here adds no migration.
    const table = { ...lots, ...declared }
    const database = new Database(join(folder, "orvel.db"), [{ name: "lots", schema: [table] }])
    const records = new Records(database, "firm", () => new Date())
    if (records.count(table) === 0) records.create(table, { name: "Gros œuvre", company: "Béton du Val" })
    const found = records.count(table, { words })
    database.close()
    return found
  }
  expect(find({ searched: ["name"] }, "OEUVRE")).toBe(1)
  expect(find({ searched: ["name"] }, "béton")).toBe(0)
  // The added field changes the index's declaration, so it is made again and filled from the
  // existing record. One word comes from each field.
  expect(find({ searched: ["name", "company"] }, "beton gros")).toBe(1)
})
