import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, onTestFinished, test } from "vitest"
import { Database } from "./database.ts"
import type { Migration } from "./migrations.ts"
import { Records } from "./records.ts"
import { recordTable } from "./recordTable.ts"

const lots = recordTable<{ name: string }>("lot")

test("a database goes forward step by step, whole steps only, and never back", () => {
  const folder = mkdtempSync(join(tmpdir(), "orvel-migrations-"))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const read = (...schema: Migration[]) => {
    const database = new Database(join(folder, "orvel.db"), [{ name: "lots", schema }])
    try {
      const records = new Records(database, "firm", () => new Date())
      if (records.count(lots) === 0) records.create(lots, { name: "toiture" })
      return records.list(lots)[0]!.name
    } finally {
      database.close()
    }
  }
  const upper = `UPDATE lot SET content = json_set(content, '$.name', upper(content ->> 'name'))`
  const suffix = `UPDATE lot SET content = json_set(content, '$.name', (content ->> 'name') || '!')`
  expect(read(lots)).toBe("toiture")
  expect(() => read(lots, upper, "not a statement")).toThrow(/syntax/)
  expect(read(lots)).toBe("toiture")
  expect(read(lots, upper, suffix)).toBe("TOITURE!")
  expect(read(lots, upper, suffix)).toBe("TOITURE!")
  expect(() => read(lots)).toThrow(/newer version/)
})
