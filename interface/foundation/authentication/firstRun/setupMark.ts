import { userGet, userSet } from "../../storage/userStorage.ts"

const SETUP_COMPLETED_KEY = "orvel_setup_completed"

/** Whether the user has been through the first-run setup on this computer. */
export function isSetupCompleted(userId: string | null | undefined): boolean {
  return userGet(SETUP_COMPLETED_KEY, userId) === "1"
}

export function markSetupCompleted(userId: string | null | undefined): void {
  userSet(SETUP_COMPLETED_KEY, userId, "1")
}
