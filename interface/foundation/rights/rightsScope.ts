import { createContext, useContext } from "react"
import type { Permission } from "#common/rights/rights.ts"

export interface RightsScopeValue {
  /** The module is read-only for this user on this project. */
  lectureSeule: boolean
  peut: (permission: Permission) => boolean
  /** False until the user's rights have been read; meanwhile nothing is refused. */
  droitsLus: boolean
}

export const RightsScopeContext = createContext<RightsScopeValue>({
  lectureSeule: false,
  peut: () => true,
  droitsLus: true,
})

/** The rights of the module screen around; outside any, everything is allowed. */
export function useProjectRights(): RightsScopeValue {
  return useContext(RightsScopeContext)
}
