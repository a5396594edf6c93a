import { existsSync } from "node:fs"
import { join } from "node:path"
import type { DesktopApplication } from "#runtime/desktopRuntime.ts"
import { errorMessage } from "../errorMessage.ts"

/** The folders that the product's successive names have left on workstations, newest first. */
const PRODUCT_FOLDERS = ["Orvel Brisal", "Orvel", "OrvelV5", "OrvelV4-1", "Orvel V4", "Orvel V3", "Orvel V2"]

/**
 * The folder that carries the user's data, whatever the product is called today: a change of name must not leave the
 * user before an empty application.
 */
export function dossierDeDonnees(defaultFolder: string, applicationData: string): string {
  if (holdsData(defaultFolder)) return defaultFolder
  const older = PRODUCT_FOLDERS.map((name) => join(applicationData, name))
  return older.find(holdsData) ?? defaultFolder
}

function holdsData(folder: string): boolean {
  return existsSync(join(folder, "storage")) || existsSync(join(folder, "orvel.db"))
}

/** Settles the user-data folder. To call before anything reads a path of the application. */
export function settleUserDataFolder(application: DesktopApplication): void {
  try {
    const defaultFolder = application.folder("userData")
    const chosen = dossierDeDonnees(defaultFolder, application.folder("applicationData"))
    if (chosen === defaultFolder) return
    application.setUserDataFolder(chosen)
    console.log(`[orvel] dossier de données repris : ${chosen}`)
  } catch (error) {
    console.error(`[orvel] choix du dossier de données impossible : ${errorMessage(error)}`)
  }
}
