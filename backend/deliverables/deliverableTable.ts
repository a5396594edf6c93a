/*
 * Defines how a deliverable is stored and how it is shown to the screens. `toDeliverable` turns a
 * stored record into the shared `Deliverable` shape, where optional fields are left out rather
 * than sent as null.
 */
import type {
  Deliverable,
  DeliverableStatus,
  DeliverableType,
  LocalDelivery,
} from "#common/deliverables/deliverable.ts"
import type { StoredFile } from "#backend/storage/fileStore.ts"
import { recordTable, type Stored } from "#backend/storage/recordTable.ts"

export interface DeliverableRecord {
  title: string
  type: DeliverableType
  status: DeliverableStatus
  /** Null for a stored file, which the user does not change here. */
  markdown: string | null
  /** What is downloaded, and written into the user's folder. */
  file: StoredFile
  isPublishable: boolean
  conversationId: string | null
  runId: string | null
  /**
   * Null until the desktop process has told what it wrote; the path, hash and size are then kept
   * here.
   */
  delivery: LocalDelivery | null
}

export const deliverables = recordTable<DeliverableRecord>("deliverable")

export function toDeliverable(record: Stored<DeliverableRecord>): Deliverable {
  const { id, title, type, status, markdown, file, conversationId, createdAt, updatedAt } = record
  // Taken from the stored file, not from the text, and given twice in the answer: at the top level
  // and inside `metaJson`.
  const proof = { contentHash: file.sha256, sizeBytes: file.size }
  // A text carries `contentMarkdown`, a stored file carries `fileName` and `format` instead. The
  // format is what follows the last dot: `Lot 3.1.xlsx` gives "xlsx".
  return {
    id,
    title,
    type,
    status,
    ...(markdown !== null && { contentMarkdown: markdown }),
    conversationId,
    ...proof,
    metaJson: {
      ...(markdown === null && { fileName: file.name, format: file.name.split(".").at(-1) }),
      ...proof,
      publishable: record.isPublishable,
      run_id: record.runId,
      ...(record.delivery && { livraisonLocale: record.delivery }),
    },
    createdAt,
    updatedAt,
  }
}
