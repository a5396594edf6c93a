import type { DocumentIndex, Passage } from "./documentIndex.ts"
import { type DocumentFile, listDocuments, type Reach } from "./listDocuments.ts"
import { isReadable } from "./reading/readDocument.ts"

export type ListedDocument = Omit<DocumentFile, "path">

export interface SearchAnswer {
  passages: Passage[]
  /** How many documents were searched. */
  searched: number
  /** How many are still being read. */
  unread: number
  /** Those whose text cannot be read: scanned, damaged or protected. */
  withoutText: string[]
}

/** A first question does not wait longer for a large folder to be read: it is answered from what was. */
const PATIENCE_MS = 30_000

export interface Search {
  question: string
  limit: number
  /** Names of the documents to search; all of them without it. */
  among?: string[]
}

export type Progress = (read: number, total: number) => void

/** What the agent asks of the documents within its reach. */
export class DocumentReader {
  readonly #index: DocumentIndex
  #reading: Promise<void> = Promise.resolve()

  constructor(index: DocumentIndex) {
    this.#index = index
  }

  list(reach: Reach): ListedDocument[] {
    return listDocuments(reach).map(({ path: _, ...document }) => document)
  }

  async search(reach: Reach, { question, limit, among }: Search, progress: Progress): Promise<SearchAnswer> {
    const files = listDocuments(reach).filter(
      (file) => isReadable(file) && (!among || among.includes(file.name)),
    )
    await Promise.race([this.#readMissing(files, progress), patience(PATIENCE_MS)])
    const unread = this.#index.missing(files).length
    return {
      passages: this.#index.search(question, files, limit),
      searched: files.length - unread,
      unread,
      withoutText: this.#index.withoutText(files).map(({ name }) => name),
    }
  }

  /** The text of a document that the list names; undefined when it names none such. */
  async read(reach: Reach, name: string): Promise<Passage[] | undefined> {
    const file = listDocuments(reach).find((candidate) => candidate.name === name)
    if (!file) return undefined
    if (this.#index.missing([file]).length > 0) await this.#index.add(file)
    return this.#index.read(file)
  }

  /** Resolves when no document is left to read. */
  settled(): Promise<void> {
    return this.#reading.catch(() => {})
  }

  /** One document at a time, after those that other questions wait for. */
  #readMissing(files: DocumentFile[], progress: Progress): Promise<void> {
    this.#reading = this.settled().then(async () => {
      const missing = this.#index.missing(files)
      for (const [position, file] of missing.entries()) {
        progress(position, missing.length)
        await this.#index.add(file)
      }
    })
    return this.#reading
  }
}

function patience(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds))
}
