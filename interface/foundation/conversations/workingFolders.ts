import { WORKING_FOLDERS_KEY } from "../state/storageKeys.ts"
import { localStore } from "../storage/safeStorage.ts"

function nonEmptyTexts(list: unknown): string[] {
  return Array.isArray(list) ? list.filter((item) => typeof item === "string" && item !== "") : []
}

export function readWorkingFolders(): string[] {
  return nonEmptyTexts(localStore.getJson(WORKING_FOLDERS_KEY))
}

/** The next turn of every conversation is sent with these folders. */
export function setWorkingFolders(folders: readonly string[]): void {
  localStore.setJson(WORKING_FOLDERS_KEY, nonEmptyTexts(folders))
}
