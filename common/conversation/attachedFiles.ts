/** Stands between a message and the paths of its files, one a line. Pages write it, and defuse it in what users type. */
export const ATTACHED_FILES_HEADER = "[[ORVEL_FILES]]"

export function splitAttachedFiles(message: string): { text: string; files: string[] } {
  const start = message.indexOf(ATTACHED_FILES_HEADER)
  if (start < 0) return { text: message, files: [] }
  const files = message.slice(start + ATTACHED_FILES_HEADER.length).split("\n")
  return { text: message.slice(0, start).trimEnd(), files: files.map((path) => path.trim()).filter(Boolean) }
}
