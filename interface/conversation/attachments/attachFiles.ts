import { desktopApi } from "#interface/foundation/bridge/desktopApi.ts"
import { showError } from "#interface/foundation/links/showError.ts"
import { rememberAttachment } from "./attachmentDetails.ts"
import { FILE_TOO_LARGE, uploadTracked } from "./uploadFile.ts"

/** Who takes the files: the agent reaches them by their paths alone. */
export interface FileTaker {
  /** None for a conversation that is not open yet. */
  conversationId?: string
  onFilesAdded(paths: string[]): void
}

/** Where a file that the user dropped, pasted or chose lies on the disk; null for one that lies nowhere. */
export async function diskPathOf(file: File): Promise<string | null> {
  return (
    (await desktopApi()
      ?.getPathForFile?.(file)
      .catch(() => null)) || null
  )
}

/** The path of each file, which is sent to the local service when it lies nowhere on the disk. */
export async function pathOfFile(file: File, conversationId = ""): Promise<string> {
  const path = (await diskPathOf(file)) ?? (await uploadTracked(file, conversationId))
  rememberAttachment(path, file)
  return path
}

/** Attaches dropped or chosen files, one after the other, and says so when one is missing at the end. */
export async function attachFiles(
  files: readonly File[],
  { conversationId, onFilesAdded }: FileTaker,
  failure: string,
): Promise<void> {
  const paths: string[] = []
  for (const file of files) {
    try {
      paths.push(await pathOfFile(file, conversationId))
    } catch (error) {
      console.error("Failed to create temp file for dragged file:", error)
      // Too much at once: the user chooses again.
      if (error instanceof Error && error.message === FILE_TOO_LARGE) return showError(failure)
    }
  }
  if (paths.length > 0) onFilesAdded(paths)
  if (paths.length < files.length) void showError(failure)
}
