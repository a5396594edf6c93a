import type { DatabaseSync } from "node:sqlite"
import type { AnyTable } from "./recordTable.ts"

/** What the database keeps beside the records to find them quickly. All of it can be made again from them. */
interface Derived {
  kind: "INDEX" | "TABLE" | "TRIGGER"
  name: string
  /** As the database gives it back: by it, a declaration that changed is known. */
  sql: string
  /** Takes in the records that are already there. */
  fill?: string
}

/** Makes what the tables declare, and makes it again where the declaration is no longer the same. */
export function derive(database: DatabaseSync, tables: AnyTable[]): void {
  const existing = new Map(
    database
      .prepare("SELECT name, sql FROM sqlite_schema")
      .all()
      .map(({ name, sql }) => [name, sql]),
  )
  const wanted = tables.flatMap((table) => [...indexesOf(table), ...fileUsesOf(table), ...wordsOf(table)])
  for (const { kind, name, sql, fill = "" } of wanted) {
    if (existing.get(name) === sql) continue
    database.exec(`DROP ${kind} IF EXISTS ${name}; ${sql}; ${fill}`)
  }
}

function indexesOf({ name, parent, indexed }: AnyTable): Derived[] {
  const index = (key: string, columns: string): Derived => ({
    kind: "INDEX",
    name: `${name}_by_${key}`,
    sql: `CREATE INDEX ${name}_by_${key} ON ${name} (${columns})`,
  })
  return [
    index("project", "tenant, project"),
    ...(parent ? [index("parent", "tenant, parent")] : []),
    // The project comes last: lists across projects use the index too.
    ...indexed.map((field) => index(`field_${field}`, `tenant, content ->> '${field}', project`)),
  ]
}

/** Notes which kept files a record names, wherever in it they stand. */
function fileUsesOf({ name }: AnyTable): Derived[] {
  const names = (row: string) => `instr(${row}.content, '"sha256"')`
  const add = `INSERT OR IGNORE INTO file_use SELECT atom, '${name}', new.position
    FROM json_tree(new.content) WHERE key = 'sha256' AND type = 'text';`
  const remove = `DELETE FROM file_use WHERE record_table = '${name}' AND position = old.position;`
  return [
    trigger(name, "files_added", "INSERT", names("new"), add),
    trigger(name, "files_changed", "UPDATE", `${names("old")} OR ${names("new")}`, remove + add),
    trigger(name, "files_removed", "DELETE", names("old"), remove),
  ]
}

/** An index of the words, in the form in which they are looked for. */
function wordsOf({ name, searched }: AnyTable): Derived[] {
  if (searched.length === 0) return []
  const words = `${name}_words`
  const column = `in_${searched.join("_")}`
  const textOf = (row: string) =>
    `fold(concat_ws(' ', ${searched.map((field) => `${row}.content ->> '${field}'`).join(", ")}))`
  return [
    {
      kind: "TABLE",
      name: words,
      sql: `CREATE VIRTUAL TABLE ${words} USING fts5(${column}, content='', contentless_delete=1)`,
      fill: `INSERT INTO ${words} (rowid, ${column}) SELECT position, ${textOf(name)} FROM ${name}`,
    },
    trigger(
      name,
      "words_added",
      "INSERT",
      "true",
      `INSERT INTO ${words} (rowid, ${column}) VALUES (new.position, ${textOf("new")});`,
    ),
    trigger(
      name,
      "words_changed",
      "UPDATE",
      "old.content <> new.content",
      `UPDATE ${words} SET ${column} = ${textOf("new")} WHERE rowid = new.position;`,
    ),
    trigger(name, "words_removed", "DELETE", "true", `DELETE FROM ${words} WHERE rowid = old.position;`),
  ]
}

function trigger(table: string, key: string, event: string, condition: string, work: string): Derived {
  const name = `${table}_${key}`
  return {
    kind: "TRIGGER",
    name,
    sql: `CREATE TRIGGER ${name} AFTER ${event} ON ${table} WHEN ${condition} BEGIN ${work} END`,
  }
}
