import type { SQLInputValue } from "node:sqlite"
import { Refusal } from "#backend/http/refusal.ts"
import type { Database } from "./database.ts"
import type { AnyTable, RecordHead, RecordTable, Stored } from "./recordTable.ts"

export interface Selection<Content> {
  project?: string
  /** Fields and the values they must have. */
  where?: Partial<Content>
}

export interface Page {
  newestFirst?: boolean
  limit?: number
  offset?: number
}

/** The state of a record that the caller knew: a record changed since is refused with 409. */
export interface Expected {
  updatedAt?: string | null
  version?: number | null
}

interface Row {
  id: string
  project: string | null
  version: number
  created_at: string
  updated_at: string
  content: string
}

/** The records of one tenant: no other one's can be reached from here. Lists come in the order of creation. */
export class Records {
  readonly #database: Database
  readonly #tenant: string
  readonly #now: () => Date

  constructor(database: Database, tenant: string, now: () => Date) {
    this.#database = database
    this.#tenant = tenant
    this.#now = now
  }

  find<Content extends object>(table: RecordTable<Content>, id: string): Stored<Content> | undefined {
    const row = this.#row(table, id)
    return row && toRecord<Content>(row)
  }

  /** As `find`, but refuses with 404 when there is none. */
  get<Content extends object>(table: RecordTable<Content>, id: string): Stored<Content> {
    const record = this.find(table, id)
    if (!record) throw new Refusal(404)
    return record
  }

  list<Content extends object>(
    table: RecordTable<Content>,
    { newestFirst = false, limit = -1, offset = 0, ...selection }: Selection<Content> & Page = {},
  ): Stored<Content>[] {
    const { condition, values } = this.#condition(selection)
    return this.#database
      .statement(
        `SELECT * FROM ${table.name} WHERE ${condition}
         ORDER BY position ${newestFirst ? "DESC" : "ASC"} LIMIT ? OFFSET ?`,
      )
      .all(...values, limit, offset)
      .map((row) => toRecord<Content>(row as unknown as Row))
  }

  count<Content extends object>(table: RecordTable<Content>, selection: Selection<Content> = {}): number {
    const { condition, values } = this.#condition(selection)
    const row = this.#database
      .statement(`SELECT count(*) AS total FROM ${table.name} WHERE ${condition}`)
      .get(...values)
    return Number(row?.total)
  }

  create<Content extends object>(
    table: RecordTable<Content>,
    content: Content,
    { id = crypto.randomUUID(), project = null }: { id?: string; project?: string | null } = {},
  ): Stored<Content> {
    const now = this.#now().toISOString()
    return this.#write(
      table,
      `INSERT INTO ${table.name} (created_at, updated_at, content, tenant, id, project, version)
       VALUES (?, ?, ?, ?, ?, ?, 1) RETURNING *`,
      [now, now, JSON.stringify(content), this.#tenant, id, project],
    )
  }

  /** Replaces the given fields. A field given as `undefined` stays as it is. */
  update<Content extends object>(
    table: RecordTable<Content>,
    id: string,
    changes: Partial<Content>,
    expected: Expected = {},
  ): Stored<Content> {
    const row = this.#row(table, id)
    if (!row) throw new Refusal(404)
    const isStale =
      (expected.updatedAt != null && expected.updatedAt !== row.updated_at) ||
      (expected.version != null && expected.version !== row.version)
    if (isStale) throw new Refusal(409, undefined, table.staleCode)
    const given = Object.entries(changes).filter(([, value]) => value !== undefined)
    return this.#write(
      table,
      `UPDATE ${table.name} SET version = version + 1, updated_at = ?, content = ?
       WHERE tenant = ? AND id = ? RETURNING *`,
      [
        momentAfter(row.updated_at, this.#now()),
        JSON.stringify({ ...JSON.parse(row.content), ...Object.fromEntries(given) }),
        this.#tenant,
        id,
      ],
    )
  }

  /** Changes the record, or creates it with these fields: for what there is one of. */
  save<Content extends object>(
    table: RecordTable<Partial<Content>>,
    id: string,
    changes: Partial<Content>,
    project: string | null = null,
  ): Stored<Partial<Content>> {
    return this.find(table, id)
      ? this.update(table, id, changes)
      : this.create(table, changes, { id, project })
  }

  /** Removes the record, and the files that no other record uses. */
  remove(table: AnyTable, id: string): void {
    const { changes } = this.#database
      .statement(`DELETE FROM ${table.name} WHERE tenant = ? AND id = ?`)
      .run(this.#tenant, id)
    if (changes === 0) throw new Refusal(404)
  }

  /** Removes everything that was created with this project. */
  removeProject(project: string): void {
    for (const table of this.#database.projectTables)
      this.#database
        .statement(`DELETE FROM ${table} WHERE tenant = ? AND project = ?`)
        .run(this.#tenant, project)
  }

  countByProject({ name }: AnyTable): Map<string, number> {
    const rows = this.#database
      .statement(`SELECT project, count(*) AS total FROM ${name} WHERE tenant = ? GROUP BY project`)
      .all(this.#tenant)
    return new Map(rows.map(({ project, total }) => [String(project), Number(total)]))
  }

  transaction<Result>(work: () => Result): Result {
    return this.#database.transaction(work)
  }

  #row({ name }: AnyTable, id: string): Row | undefined {
    return this.#database
      .statement(`SELECT * FROM ${name} WHERE tenant = ? AND id = ?`)
      .get(this.#tenant, id) as Row | undefined
  }

  #condition({ project, where = {} }: Selection<object>): { condition: string; values: SQLInputValue[] } {
    const conditions = ["tenant = ?"]
    const values: SQLInputValue[] = [this.#tenant]
    if (project !== undefined) {
      conditions.push("project = ?")
      values.push(project)
    }
    for (const [field, value] of Object.entries(where)) {
      if (value === undefined) continue
      conditions.push("content ->> ? IS ?")
      values.push(field, typeof value === "boolean" ? Number(value) : (value as SQLInputValue))
    }
    return { condition: conditions.join(" AND "), values }
  }

  /** Writes one record and notes which stored files it names: a file goes with the last record that needs it. */
  #write<Content extends object>(
    table: RecordTable<Content>,
    sql: string,
    values: SQLInputValue[],
  ): Stored<Content> {
    return this.#database.transaction(() => {
      const row = this.#database.statement(sql).get(...values) as unknown as Row
      this.#database
        .statement("DELETE FROM file_use WHERE tenant = ? AND record_table = ? AND record = ?")
        .run(this.#tenant, table.name, row.id)
      for (const [, sha256] of row.content.matchAll(/"sha256":"([0-9a-f]{64})"/g))
        this.#database
          .statement("INSERT OR IGNORE INTO file_use VALUES (?, ?, ?, ?)")
          .run(this.#tenant, table.name, row.id, sha256!)
      return toRecord<Content>(row)
    })
  }
}

function toRecord<Content>(row: Row): Stored<Content> {
  const head: RecordHead = {
    id: row.id,
    projectId: row.project,
    version: row.version,
    createdAt: row.created_at,
    updatedAt: row.updated_at,
  }
  return { ...JSON.parse(row.content), ...head }
}

/** Two changes within one millisecond must not leave the same `updatedAt`. */
function momentAfter(previous: string, now: Date): string {
  return new Date(Math.max(now.getTime(), Date.parse(previous) + 1)).toISOString()
}
