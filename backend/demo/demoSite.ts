import type { Project } from "#backend/projects/projectTable.ts"
import type { FileStore } from "#backend/storage/fileStore.ts"
import type { Records } from "#backend/storage/records.ts"
import type { Stored } from "#backend/storage/recordTable.ts"

/** What a family needs to add its own records to the demonstration site. */
export interface DemoSite {
  project: Stored<Project>
  records: Records
  files: FileStore
  /** The day so many days from today: the site is always under way. */
  day(fromToday: number): string
}
