import { Refusal } from "#backend/http/refusal.ts"
import type { Database } from "./database.ts"
import type { AnyTable, RecordHead, RecordTable, Stored } from "./recordTable.ts"
import { conditionOf, fieldOf, type Selection } from "./selection.ts"

export interface Page<Content> {
  /** The field that gives the order, in place of the time of creation. */
  sortBy?: keyof Content & string
  descending?: boolean
  /** Of the records of one parent, only the first created; the last with `descending`. */
  onePerParent?: boolean
  limit?: number
  offset?: number
}

/** Where a record belongs. A part belongs to the project of its parent. */
export interface Place {
  id?: string
  project?: string | null
  parent?: Pick<RecordHead, "id" | "projectId">
}

/** The state of a record that the caller knew: a record changed since is refused with 409. */
export interface Expected {
  updatedAt?: string | null
  version?: number | null
}

interface Row {
  id: string
  project: string | null
  parent: string | null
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

  /** Nothing for a record of another project or parent than the given ones. */
  find<Content extends object>(
    table: RecordTable<Content>,
    id: string,
    { project, parent }: { project?: string; parent?: string } = {},
  ): Stored<Content> | undefined {
    const row = this.#row(table, id)
    if (!row || (project ?? row.project) !== row.project || (parent ?? row.parent) !== row.parent)
      return undefined
    return toRecord<Content>(row)
  }

  /** As `find`, but refuses with 404 when there is none. */
  get<Content extends object>(
    table: RecordTable<Content>,
    id: string,
    place?: { project?: string; parent?: string },
  ): Stored<Content> {
    const record = this.find(table, id, place)
    if (!record) throw new Refusal(404)
    return record
  }

  list<Content extends object>(
    table: RecordTable<Content>,
    selection: Selection<Content> & Page<Content> = {},
  ): Stored<Content>[] {
    const { sortBy, descending, onePerParent, limit = -1, offset = 0 } = selection
    const { sql, values } = conditionOf(table, this.#tenant, selection)
    const direction = descending ? "DESC" : "ASC"
    const first = `SELECT ${descending ? "max" : "min"}(position) FROM ${table.name} WHERE ${sql} GROUP BY parent`
    return this.#database
      .statement(
        `SELECT * FROM ${table.name} WHERE ${onePerParent ? `position IN (${first})` : sql}
         ORDER BY ${sortBy ? `${fieldOf(sortBy)} ${direction}, ` : ""}position ${direction} LIMIT ? OFFSET ?`,
      )
      .all(...values, limit, offset)
      .map((row) => toRecord<Content>(row as unknown as Row))
  }

  count<Content extends object>(table: RecordTable<Content>, selection: Selection<Content> = {}): number {
    const { sql, values } = conditionOf(table, this.#tenant, selection)
    const row = this.#database
      .statement(`SELECT count(*) AS total FROM ${table.name} WHERE ${sql}`)
      .get(...values)
    return Number(row?.total)
  }

  create<Content extends object>(
    table: RecordTable<Content>,
    content: Content,
    { id = crypto.randomUUID(), parent, project = parent?.projectId ?? null }: Place = {},
  ): Stored<Content> {
    const now = this.#now().toISOString()
    const row = this.#database
      .statement(
        `INSERT INTO ${table.name} (tenant, id, project, parent, version, created_at, updated_at, content)
         VALUES (?, ?, ?, ?, 1, ?, ?, ?) RETURNING *`,
      )
      .get(this.#tenant, id, project, parent?.id ?? null, now, now, JSON.stringify(content))
    return toRecord<Content>(row as unknown as Row)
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
    const content = JSON.stringify({ ...JSON.parse(row.content), ...Object.fromEntries(given) })
    const changed = this.#database
      .statement(
        `UPDATE ${table.name} SET version = version + 1, updated_at = ?, content = ?
         WHERE tenant = ? AND id = ? RETURNING *`,
      )
      .get(momentAfter(row.updated_at, this.#now()), content, this.#tenant, id)
    return toRecord<Content>(changed as unknown as Row)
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

  /** Removes the record with its parts. */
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
}

function toRecord<Content>(row: Row): Stored<Content> {
  const head: RecordHead = {
    id: row.id,
    projectId: row.project,
    parentId: row.parent,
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
