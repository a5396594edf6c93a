/*
 * Turns a draft into a stored file and a record that points to it. `publishDraft` has the bytes
 * written first, by the Word or the workbook writer according to the draft's kind, then saves them
 * and creates the record. Only a "text" draft keeps its markdown, which is what later allows it to
 * be edited. `writeTextFile` is shared with the route that changes a text, so both give the same
 * kind of file.
 */
import type { DeliverableStatus } from "#common/deliverables/deliverable.ts"
import type { FileContent, FileStore } from "#backend/storage/fileStore.ts"
import type { Records } from "#backend/storage/records.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { type DeliverableRecord, deliverables } from "./deliverableTable.ts"
import type { Draft } from "./draft.ts"
import { fileNameFrom } from "./fileNames.ts"

export const WORD = "application/vnd.openxmlformats-officedocument.wordprocessingml.document"
export const WORKBOOK = "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet"

interface Origin {
  project: string
  conversationId: string | null
  runId: string | null
  /** The screens open on the final ones. */
  status?: DeliverableStatus
}

/** Writes the document's file and keeps both for the project. */
export async function publishDraft(
  { records, files }: { records: Records; files: FileStore },
  draft: Draft,
  { project, conversationId, runId, status = "final" }: Origin,
): Promise<Stored<DeliverableRecord>> {
  // Nothing is stored before the bytes exist, so a draft that cannot be written leaves neither
  // file nor record.
  const content = await writeFile(draft)
  return records.create(
    deliverables,
    {
      // The screens take the kind of a stored file from its title.
      title: draft.kind === "text" ? draft.title : content.name,
      type: draft.kind === "text" ? draft.type : draft.kind === "word" ? "DOCX" : "XLSX",
      status,
      markdown: draft.kind === "text" ? draft.markdown : null,
      file: files.save(content),
      isPublishable: true,
      conversationId,
      runId,
      delivery: null,
    },
    { project },
  )
}

/**
 * A "word" draft and a "text" draft give the same file; they differ in the record alone. The
 * writers are imported on first use, which spares the start of the service from loading their
 * libraries.
 */
async function writeFile(draft: Draft): Promise<FileContent> {
  if (draft.kind !== "workbook") return writeTextFile(draft.title, draft.markdown)
  const { writeWorkbook } = await import("./writing/writeWorkbook.ts")
  return { name: fileNameFrom(draft.title, "xlsx"), type: WORKBOOK, bytes: writeWorkbook(draft.sheets) }
}

/**
 * The file is named after the title: "Visa" gives `Visa.docx`.
 */
export async function writeTextFile(title: string, markdown: string): Promise<FileContent> {
  const { writeWord } = await import("./writing/writeWord.ts")
  return { name: fileNameFrom(title, "docx"), type: WORD, bytes: await writeWord(title, markdown) }
}
