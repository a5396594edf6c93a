/**
 * The process that reads documents. A long one delays no answer of the service, a damaged one cannot end it, and the
 * memory that it took is given back.
 */
import { rmSync } from "node:fs"
import { DocumentIndex } from "./documentIndex.ts"
import { DocumentReader, type Search } from "./documentReader.ts"
import type { Reach } from "./listDocuments.ts"

export type Question =
  | { method: "list"; reach: Reach }
  | { method: "search"; reach: Reach; search: Search }
  | { method: "read"; reach: Reach; name: string }

export type Reply =
  | { id: number; progress: { read: number; total: number } }
  | { id: number; answer: unknown }
  | { id: number; failure: string }
  /** All that was asked is done, and no document is left to read. */
  | { isIdle: true }

const reader = new DocumentReader(openIndex(process.argv[2]!))
let underWay = 0

process.on("message", async ({ id, ...question }: Question & { id: number }) => {
  underWay++
  try {
    reply({ id, answer: await answer(question, (read, total) => reply({ id, progress: { read, total } })) })
  } catch (error) {
    reply({ id, failure: error instanceof Error ? error.message : String(error) })
  }
  await reader.settled()
  if (--underWay === 0) reply({ isIdle: true })
})

// The service is gone.
process.on("disconnect", () => process.exit())

function reply(message: Reply): void {
  process.send!(message)
}

function answer(question: Question, progress: (read: number, total: number) => void): unknown {
  const { reach } = question
  if (question.method === "list") return reader.list(reach)
  if (question.method === "read") return reader.read(reach, question.name)
  return reader.search(reach, question.search, progress)
}

/** The index can always be made again. */
function openIndex(file: string): DocumentIndex {
  try {
    return new DocumentIndex(file, Date.now)
  } catch {
    for (const part of [file, `${file}-wal`, `${file}-shm`]) rmSync(part, { force: true })
    return new DocumentIndex(file, Date.now)
  }
}
