import { DatabaseSync, type StatementSync } from "node:sqlite"
import { cutPassages } from "./cutPassages.ts"
import type { DocumentFile } from "./listDocuments.ts"
import { isReadable, type Part, readDocument } from "./reading/readDocument.ts"
import { rankPassages } from "./rankPassages.ts"
import { isOpenRoot, searchForm, searchTerms, type Term } from "./searchTerms.ts"

export interface Passage {
  /** The document's name, as the list gives it. */
  document: string
  place: string
  text: string
}

/** Documents not asked for in so long are forgotten. */
const KEPT_MS = 60 * 24 * 3600_000
const MAX_ATTEMPTS = 2
const CANDIDATES = 80

/**
 * The texts of the documents, read once and kept on the disk until the file's size or time changes. Losing this file
 * loses nothing but the time to read the documents again.
 */
export class DocumentIndex {
  readonly #database: DatabaseSync
  readonly #now: () => number
  readonly #statements = new Map<string, StatementSync>()

  constructor(file: string, now: () => number) {
    this.#now = now
    this.#database = new DatabaseSync(file)
    this.#database.exec(SCHEMA)
    this.#run("DELETE FROM document WHERE used < ?", now() - KEPT_MS)
  }

  /** The readable documents whose text is not here yet, the quickest to read first. */
  missing(files: DocumentFile[]): DocumentFile[] {
    const known = this.#statement(
      `UPDATE document SET used = ? WHERE path = ? AND size = ? AND modified = ?
       RETURNING is_read OR attempts >= ${MAX_ATTEMPTS} AS is_settled`,
    )
    return this.#together(() =>
      files
        .filter(isReadable)
        .filter(({ path, size, modified }) => !known.get(this.#now(), path, size, modified)?.is_settled)
        .sort((one, other) => one.size - other.size),
    )
  }

  async add({ name, path, size, modified }: DocumentFile): Promise<void> {
    // Noted first: a document that ends the process each time is left alone in the end.
    const attempt = this.#statement(
      `INSERT INTO document (path, size, modified, used) VALUES (?, ?, ?, ?)
       ON CONFLICT (path) DO UPDATE SET
         attempts = iif(size = excluded.size AND modified = excluded.modified, attempts + 1, 1),
         size = excluded.size, modified = excluded.modified, is_read = 0
       RETURNING id`,
    ).get(path, size, modified, this.#now())
    const document = Number(attempt!.id)
    // A damaged or protected document counts as one without text.
    const parts = await readDocument(path).catch((): Part[] => [])
    this.#together(() => {
      this.#run("DELETE FROM passage WHERE document = ?", document)
      for (const { place, text } of cutPassages(parts)) {
        const { lastInsertRowid } = this.#run(
          "INSERT INTO passage (document, place, text) VALUES (?, ?, ?)",
          document,
          place,
          text,
        )
        this.#run(
          "INSERT INTO passage_words (rowid, heading, words) VALUES (?, ?, ?)",
          lastInsertRowid,
          searchForm(`${name} ${place}`),
          searchForm(text),
        )
      }
      this.#run("UPDATE document SET is_read = 1 WHERE id = ?", document)
    })
  }

  /** The documents that were read but gave no text: scanned, damaged or protected. */
  withoutText(files: DocumentFile[]): DocumentFile[] {
    const isEmpty = this.#statement(
      "SELECT 1 FROM document WHERE path = ? AND id NOT IN (SELECT document FROM passage)",
    )
    return files.filter(({ path }) => isEmpty.get(path))
  }

  /** The whole text of a document, in order. */
  read({ path, name }: DocumentFile): Passage[] {
    return this.#statement(
      `SELECT place, text FROM passage JOIN document ON document.id = passage.document
       WHERE path = ? ORDER BY passage.id`,
    )
      .all(path)
      .map((row) => ({ document: name, place: String(row.place), text: String(row.text) }))
  }

  /** The passages that best answer a question, among these files only. */
  search(question: string, files: DocumentFile[], limit: number): Passage[] {
    const terms = searchTerms(question)
    if (terms.length === 0) return []
    const names = new Map(files.map(({ path, name }) => [path, name]))
    const found = this.#statement(
      `SELECT path, place, text, bm25(passage_words, 3, 1) AS rank
       FROM passage_words
       JOIN passage ON passage.id = passage_words.rowid
       JOIN document ON document.id = passage.document
       WHERE passage_words MATCH ? AND path IN (SELECT value FROM json_each(?))
       ORDER BY rank LIMIT ${CANDIDATES}`,
    ).all(terms.map(toMatch).join(" OR "), JSON.stringify([...names.keys()]))
    const candidates = found.map((row) => ({
      passage: {
        document: names.get(String(row.path))!,
        place: String(row.place),
        text: String(row.text),
      },
      fit: -Number(row.rank),
    }))
    return rankPassages(candidates, terms).slice(0, limit)
  }

  close(): void {
    this.#database.close()
  }

  #together<Result>(work: () => Result): Result {
    this.#database.exec("BEGIN")
    try {
      const result = work()
      this.#database.exec("COMMIT")
      return result
    } catch (error) {
      this.#database.exec("ROLLBACK")
      throw error
    }
  }

  #run(sql: string, ...values: (string | number | bigint)[]) {
    return this.#statement(sql).run(...values)
  }

  #statement(sql: string): StatementSync {
    let statement = this.#statements.get(sql)
    if (!statement) this.#statements.set(sql, (statement = this.#database.prepare(sql)))
    return statement
  }
}

const SCHEMA = `
  PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON;
  CREATE TABLE IF NOT EXISTS document (
    id INTEGER PRIMARY KEY,
    path TEXT NOT NULL UNIQUE,
    size INTEGER NOT NULL,
    modified REAL NOT NULL,
    used INTEGER NOT NULL,
    attempts INTEGER NOT NULL DEFAULT 1,
    is_read INTEGER NOT NULL DEFAULT 0
  ) STRICT;
  CREATE TABLE IF NOT EXISTS passage (
    id INTEGER PRIMARY KEY,
    document INTEGER NOT NULL REFERENCES document (id) ON DELETE CASCADE,
    place TEXT NOT NULL,
    text TEXT NOT NULL
  ) STRICT;
  CREATE INDEX IF NOT EXISTS passage_by_document ON passage (document);
  CREATE VIRTUAL TABLE IF NOT EXISTS passage_words
    USING fts5(heading, words, content = '', contentless_delete = 1, tokenize = 'unicode61');
  CREATE TRIGGER IF NOT EXISTS passage_removed AFTER DELETE ON passage BEGIN
    DELETE FROM passage_words WHERE rowid = old.id;
  END;`

function toMatch(term: Term): string {
  return term.map((root) => (isOpenRoot(root) ? `"${root}"*` : `"${root}" OR "${root}s"`)).join(" OR ")
}
