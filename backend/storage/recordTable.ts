/** A kind of record: its content is kept as JSON beside the columns that every record has. */
export interface RecordTable<Content extends object> {
  readonly name: string
  /** The code with which a stale change of these records is refused. */
  readonly staleCode: string
  readonly parent: AnyTable | undefined
  readonly indexed: readonly string[]
  readonly searched: readonly string[]
  /** Carries the type of the content; never set. */
  readonly content?: Content
}

export type AnyTable = RecordTable<object>

interface Options<Content> {
  staleCode?: string
  /** What these records are a part of: each is created in one of that table, and deleted with it. */
  parent?: AnyTable
  /** The fields by which long lists are narrowed or sorted. This may change at any time, as may the next. */
  indexed?: (keyof Content & string)[]
  /** The fields whose words are looked for. */
  searched?: (keyof Content & string)[]
}

export function recordTable<Content extends object>(
  name: string,
  { staleCode = "MODIFIE_ENTRE_TEMPS", parent, indexed = [], searched = [] }: Options<Content> = {},
): RecordTable<Content> {
  return { name, staleCode, parent, indexed, searched }
}

export interface RecordHead {
  id: string
  /** The project it belongs to, with which it is deleted. */
  projectId: string | null
  parentId: string | null
  /** Rises by one at each change. */
  version: number
  createdAt: string
  /** Differs after each change, so that a page can send it back as the state it knew. */
  updatedAt: string
}

export type Stored<Content> = Content & RecordHead

export function createTable({ name, parent }: AnyTable): string {
  return `
    CREATE TABLE ${name} (
      position INTEGER PRIMARY KEY,
      tenant TEXT NOT NULL,
      id TEXT NOT NULL,
      project TEXT,
      parent TEXT ${parent ? "NOT NULL" : ""},
      version INTEGER NOT NULL,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL,
      content TEXT NOT NULL,
      UNIQUE (tenant, id)
      ${parent ? `, FOREIGN KEY (tenant, parent) REFERENCES ${parent.name} (tenant, id) ON DELETE CASCADE` : ""}
    ) STRICT`
}
