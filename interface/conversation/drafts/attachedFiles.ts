import { ATTACHED_FILES_HEADER } from "#common/conversation/attachedFiles.ts"
import { isAbsolutePath } from "#interface/foundation/files/filePaths.ts"

const DEFUSED_HEADER = "[[ORVEL_FILES (texte)]]"

/** The text that leaves for the agent: what the user wrote, then the paths of the files, one a line. */
export function buildMessageWithFiles(
  message: string,
  files: readonly string[],
  workspace: string | undefined,
): string {
  const text = message.replaceAll(ATTACHED_FILES_HEADER, DEFUSED_HEADER)
  if (files.length === 0) return text
  const root = workspace?.replace(/[/\\]+$/, "")
  const paths = files.map((path) => (root && !isAbsolutePath(path) ? `${root}/${path}` : path))
  return [text, "", ATTACHED_FILES_HEADER, ...paths].join("\n")
}

export function distinctPaths(paths: readonly string[]): string[] {
  return [...new Set(paths)].filter(Boolean)
}
