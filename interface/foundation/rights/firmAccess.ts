import { useEffect, useState } from "react"
import type { ModuleKey } from "#common/rights/rights.ts"
import { authFetch } from "../access/authFetch.ts"
import { backendBaseUrl } from "../access/backendBaseUrl.ts"

/** What the firm lets the user reach whatever the project. */
export interface FirmAccess {
  modules: Partial<Record<ModuleKey, boolean>>
  /** The conversation and the memory of the projects. */
  chat: boolean
  taches: boolean
  /** False hides the creation of a project. */
  creerProjet: boolean
}

/** Null until it is read, and when it cannot be: nothing is hidden then, the backend alone refuses. */
export function useFirmAccess(): FirmAccess | null {
  const [access, setAccess] = useState<FirmAccess | null>(null)
  useEffect(() => {
    let left = false
    authFetch(`${backendBaseUrl}/api/acces/moi`)
      .then((response) => (response.ok ? (response.json() as Promise<FirmAccess>) : null))
      .then((read) => left || setAccess(read))
      .catch(() => {})
    return () => void (left = true)
  }, [])
  return access
}

const MODULES_OF_ENTRIES: Readonly<Record<string, readonly ModuleKey[]>> = {
  offres: ["offres"],
  planning: ["planning"],
  financier: ["financier"],
  reserves: ["reserves"],
  journal: ["journal"],
  reunion: ["reunions"],
  board: ["reunions", "point360"],
}

/** Whether the sider shows an entry; one module among those it opens is enough. */
export function moduleVisible(access: FirmAccess | null, entry: string): boolean {
  if (!access) return true
  if (entry === "discussion" || entry === "memoire") return access.chat
  if (entry === "taches") return access.taches
  return MODULES_OF_ENTRIES[entry]?.some((module) => access.modules[module]) ?? true
}
