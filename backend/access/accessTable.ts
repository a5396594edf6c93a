import type { AccessLevel, ModuleKey, Permission } from "#common/rights/rights.ts"
import { recordTable } from "#backend/storage/recordTable.ts"

/** What one person may do on one project, where it was set for them. */
export interface ProjectAccess {
  userId: string
  modules: Partial<Record<ModuleKey, AccessLevel>>
  permissions: Permission[]
}

export const projectAccess = recordTable<ProjectAccess>("project_access")
