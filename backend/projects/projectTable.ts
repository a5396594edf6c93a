import type { Lot, Posture, Typologie } from "#common/projects/project.ts"
import type { Records } from "#backend/storage/records.ts"
import { recordTable, type Stored } from "#backend/storage/recordTable.ts"

/** Both records of a project are read from this one, so that they cannot disagree. */
export interface Project {
  name: string
  address: string | null
  phase: string | null
  posture: Posture | null
  workingFolders: string[]
  archived: boolean
  /** Absent until the site sheet is filled in: the modules of the site need it. */
  sheet: { typologie: Typologie; dateDemarrage: string | null } | null
}

export const projects = recordTable<Project>("project")
export const lots = recordTable<Omit<Lot, "id">>("lot")

/** A project belongs to itself, so that whatever is asked of its record is asked of the project. */
export function createProject(
  records: Records,
  given: Pick<Project, "name"> & Partial<Project>,
): Stored<Project> {
  const id = crypto.randomUUID()
  const blank = {
    address: null,
    phase: null,
    posture: null,
    workingFolders: [],
    archived: false,
    sheet: null,
  }
  return records.create(projects, { ...blank, ...given }, { id, project: id })
}
