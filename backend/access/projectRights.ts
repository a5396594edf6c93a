import {
  isReadOnly,
  type MesDroits,
  MODULE_KEYS,
  type Permission,
  PERMISSIONS,
  READ_ONLY_CODE,
  READ_ONLY_REFUSAL,
} from "#common/rights/rights.ts"
import type { ApiModule } from "#common/rights/moduleForApiPath.ts"
import { Refusal } from "#backend/http/refusal.ts"
import type { User } from "#backend/identity/user.ts"
import type { Project } from "#backend/projects/projectTable.ts"
import type { Records } from "#backend/storage/records.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { projectAccess } from "./accessTable.ts"

const EVERY_MODULE = Object.fromEntries(MODULE_KEYS.map((module) => [module, "edition" as const]))

/** Members of the firm may do everything, except where their access to the project was set otherwise. */
export function rightsOn(records: Records, user: User, project: Stored<Project>): MesDroits {
  const [access] = records.list(projectAccess, { project: project.id, where: { userId: user.id } })
  return {
    modules: access?.modules ?? EVERY_MODULE,
    permissions: access?.permissions ?? [...PERMISSIONS],
    interne: true,
    archive: project.archived,
  }
}

export interface Gesture {
  /** The module whose level decides; none for what belongs to the project itself. */
  module?: ApiModule
  permission?: Permission
  changes: boolean
}

/** Refuses the gesture unless the rights allow it. */
export function requireRights(rights: MesDroits, gesture: Gesture): void {
  const refusal = refusalOf(rights, gesture)
  if (refusal) throw refusal
}

export function refusalOf(rights: MesDroits, { module, permission, changes }: Gesture): Refusal | undefined {
  if (permission && !rights.permissions.includes(permission)) return new Refusal(403)
  // Archiving, restoring and deleting are asked of archived projects too.
  if (permission === "SUPPRIMER_CHANTIER") return undefined
  // The registry of mails has a permission in place of a level.
  const isOpen =
    module === "courrier"
      ? rights.permissions.includes("MESSAGERIE")
      : !module || (rights.modules[module] ?? "aucun") !== "aucun"
  if (!isOpen) return new Refusal(403)
  const deciding = module && module !== "courrier" ? [module] : MODULE_KEYS
  if (changes && deciding.every((key) => isReadOnly(rights, key)))
    return new Refusal(403, READ_ONLY_REFUSAL, READ_ONLY_CODE)
  return undefined
}
