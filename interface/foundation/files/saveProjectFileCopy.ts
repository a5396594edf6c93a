import { encodeBytesBase64 } from "#common/bytes/base64.ts"
import type { ProjectFileRequest } from "#common/desktop/orvelDesktop.ts"
import { desktopApi } from "../bridge/desktopApi.ts"
import { FILE_ACCESS_MESSAGES, fileAccessError } from "./fileAccessMessages.ts"
import { MEGABYTE } from "./formatFileSize.ts"
import { checkProjectFileArgs, readProjectFile } from "./readProjectFile.ts"

/** Lets the user choose where to copy a file of the project; answers the place, or null when they gave up. */
export async function saveProjectFileCopy({
  nom,
  ...request
}: Partial<ProjectFileRequest> & { nom?: string }): Promise<string | null> {
  const file = checkProjectFileArgs(request)
  const desktop = desktopApi()
  if (!desktop?.saveFile) throw fileAccessError("enregistrementAbsent")
  const read = await readProjectFile(file, {
    max: 64 * MEGABYTE,
    tropLourd: FILE_ACCESS_MESSAGES.copieTropLourde,
  })
  return desktop.saveFile({
    fileName: nom || read.nom || "fichier",
    base64Data: encodeBytesBase64(read.octets),
    mimeType: "application/octet-stream",
    dialogTitle: "Enregistrer une copie du fichier",
  })
}
