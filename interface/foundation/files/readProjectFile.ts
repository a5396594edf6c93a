import type { ProjectDocumentBytes, ProjectFileRequest } from "#common/desktop/orvelDesktop.ts"
import { desktopApi } from "../bridge/desktopApi.ts"
import { fileAccessError } from "./fileAccessMessages.ts"
import { isAbsolutePath } from "./filePaths.ts"
import { openProjectFolders } from "./projectFolders.ts"

/** Requests come from bridge channels: nothing is sure of them. */
export function checkProjectFileArgs({
  projectId,
  filePath,
}: Partial<ProjectFileRequest>): ProjectFileRequest {
  if (typeof projectId !== "string" || projectId.trim() === "") throw fileAccessError("sansProjet")
  if (typeof filePath !== "string" || !isAbsolutePath(filePath)) throw fileAccessError("chemin")
  return { projectId, filePath }
}

export interface ReadingLimits {
  /** In bytes. */
  max: number
  /** What is said of a larger file. */
  tropLourd: string
}

/** Reads a file of the project's approved folders, which the desktop process checks again. */
export async function readProjectFile(
  request: Partial<ProjectFileRequest>,
  { max, tropLourd }: ReadingLimits,
): Promise<ProjectDocumentBytes> {
  const checked = checkProjectFileArgs(request)
  const folders = desktopApi()?.apercu
  if (!folders?.lireDocument) throw fileAccessError("pontAbsent")
  await openProjectFolders(checked.projectId)
  const { octets, nom, taille: announced } = await folders.lireDocument(checked)
  const taille = Math.max(announced || 0, octets.length)
  if (taille > max) throw new Error(tropLourd)
  return { octets, nom: nom || "", taille }
}
