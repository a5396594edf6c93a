import type { ModuleKey } from "#common/rights/rights.ts"

/** What the firm opened to the user, all projects together, as `GET /api/acces/moi` gives it. */
export interface FirmAccess {
  modules: Partial<Record<ModuleKey, boolean>>
  chat: boolean
  taches: boolean
}

/** By key of the navigation, the modules of which one at least must be open. */
const MODULES_BEHIND: Record<string, ModuleKey[]> = {
  offres: ["offres"],
  board: ["reunions", "point360"],
  reunion: ["reunions"],
  planning: ["planning"],
  financier: ["financier"],
  reserves: ["reserves"],
  journal: ["journal"],
}

/** Whether the navigation shows an entry; all are shown while the access is not known. */
export function moduleVisible(access: FirmAccess | null | undefined, key: string): boolean {
  if (!access) return true
  if (key === "discussion" || key === "memoire") return access.chat
  if (key === "taches") return access.taches
  return MODULES_BEHIND[key]?.some((module) => access.modules[module] === true) ?? true
}
