import { readFile } from "node:fs/promises"
import { extname } from "node:path"

/** A stretch of a document that the user can find again: a page, a sheet, a heading. */
export interface Part {
  place: string
  text: string
  /** The titles of a table's columns, without which its rows say little. */
  columns?: string
}

type Reader = (bytes: Uint8Array<ArrayBuffer>) => Promise<Part[]>

/** Each library is loaded with the first document that needs it. */
const READERS: Record<string, () => Promise<Reader>> = {
  ".pdf": async () => (await import("./readPdf.ts")).readPdf,
  ".docx": async () => (await import("./readWord.ts")).readWord,
  ".xlsx": readWorkbook,
  ".xlsm": readWorkbook,
  ".xls": readWorkbook,
  ".ods": readWorkbook,
  ".txt": readText,
  ".csv": readText,
  ".md": async () => (await import("./readPlainText.ts")).readMarkdown,
}

/** Above this, a document would take the memory of the whole machine. */
const MAX_BYTES = 150 * 1024 * 1024

export function isReadable({ path, size }: { path: string; size: number }): boolean {
  return Object.hasOwn(READERS, extname(path).toLowerCase()) && size <= MAX_BYTES
}

/** The text of a document, part by part. A scanned one has none. Rejects when it is damaged or protected. */
export async function readDocument(path: string): Promise<Part[]> {
  const [read, bytes] = await Promise.all([READERS[extname(path).toLowerCase()]!(), readFile(path)])
  const parts = await read(bytes)
  return parts.filter(({ text }) => text.trim() !== "")
}

async function readWorkbook(): Promise<Reader> {
  return (await import("./readWorkbook.ts")).readWorkbook
}

async function readText(): Promise<Reader> {
  return (await import("./readPlainText.ts")).readPlainText
}
