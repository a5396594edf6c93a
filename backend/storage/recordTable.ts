/** A kind of record: its content is kept as JSON beside the columns that every record has. */
export interface RecordTable<Content extends object> {
  readonly name: string
  /** The code with which a stale change of these records is refused. */
  readonly staleCode: string
  /** Carries the type of the content; never set. */
  readonly content?: Content
}

export function recordTable<Content extends object>(
  name: string,
  options: { staleCode?: string } = {},
): RecordTable<Content> {
  return { name, staleCode: options.staleCode ?? "MODIFIE_ENTRE_TEMPS" }
}

export type AnyTable = RecordTable<object>

export interface RecordHead {
  id: string
  /** The project it belongs to, with which it is deleted. */
  projectId: string | null
  /** Rises by one at each change. */
  version: number
  createdAt: string
  /** Differs after each change, so that a page can send it back as the state it knew. */
  updatedAt: string
}

export type Stored<Content> = Content & RecordHead

/** The statements that make a table, with the index that lists it by project and the release of its files. */
export function createTable({ name }: AnyTable): string {
  return `
    CREATE TABLE ${name} (
      position INTEGER PRIMARY KEY,
      tenant TEXT NOT NULL,
      id TEXT NOT NULL,
      project TEXT,
      version INTEGER NOT NULL,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL,
      content TEXT NOT NULL,
      UNIQUE (tenant, id)
    ) STRICT;
    CREATE INDEX ${name}_by_project ON ${name} (tenant, project);
    CREATE TRIGGER ${name}_files AFTER DELETE ON ${name} BEGIN
      DELETE FROM file_use WHERE tenant = old.tenant AND record_table = '${name}' AND record = old.id;
    END;`
}
