import type { SQLInputValue } from "node:sqlite"
import { foldAccents } from "#common/texts/foldAccents.ts"
import type { AnyTable } from "./recordTable.ts"

/** Which records are meant. */
export interface Selection<Content> {
  project?: string | readonly string[]
  parent?: string
  where?: { [Field in keyof Content]?: Wanted<Content[Field]> }
  /** The searched fields hold all of these words, or words that begin so. */
  words?: string
}

/** A value, several that will do, or what lies between two of them, which will do too. */
type Wanted<Value> = Value | readonly Value[] | { from?: Value; to?: Value }

export interface Condition {
  sql: string
  values: SQLInputValue[]
}

export function conditionOf(
  { name }: AnyTable,
  tenant: string,
  { project, parent, where = {}, words }: Selection<object>,
): Condition {
  const fields = Object.entries(where).map(([field, wanted]) => want(fieldOf(field), wanted))
  const conditions = [
    want("tenant", tenant),
    want("project", project),
    want("parent", parent),
    ...fields,
    words === undefined ? [] : [hold(`${name}_words`, words)],
  ].flat()
  return {
    sql: conditions.map(({ sql }) => sql).join(" AND "),
    values: conditions.flatMap(({ values }) => values),
  }
}

/** As it stands in the indexes; it is written into the statement, and so must be a name. */
export function fieldOf(name: string): string {
  if (!/^\w+$/.test(name)) throw new Error(`${name} is no field.`)
  return `content ->> '${name}'`
}

function want(column: string, wanted: unknown): Condition[] {
  if (wanted === undefined) return []
  if (Array.isArray(wanted))
    return [{ sql: `${column} IN (SELECT value FROM json_each(?))`, values: [JSON.stringify(wanted)] }]
  if (typeof wanted !== "object" || wanted === null) return [compare(column, "IS", wanted)]
  const { from, to } = wanted as { from?: unknown; to?: unknown }
  return [
    ...(from === undefined ? [] : [compare(column, ">=", from)]),
    ...(to === undefined ? [] : [compare(column, "<=", to)]),
  ]
}

function compare(column: string, sign: string, value: unknown): Condition {
  return {
    sql: `${column} ${sign} ?`,
    values: [typeof value === "boolean" ? Number(value) : (value as SQLInputValue)],
  }
}

/** What the words looked for must begin with, without accents or capitals. */
export function beginningsOf(words: string): string[] {
  return foldAccents(words).match(/[\p{L}\p{N}]+/gu) ?? []
}

function hold(index: string, words: string): Condition {
  const all = beginningsOf(words).map((word) => `"${word}"*`)
  return {
    sql: `position IN (SELECT rowid FROM ${index} WHERE ${index} MATCH ?)`,
    values: [all.join(" AND ") || '""'],
  }
}
