/*
 * Turns a project file into a string that the screens can show. The path is checked before
 * anything is read, the name that the reading reports is checked after it, and only then are the
 * octets decoded. Each refusal is thrown as an error, so a returned value is decoded text.
 */
import { decodeText } from "#common/bytes/decodeText.ts"
import { FILE_ACCESS_MESSAGES, fileAccessError } from "./fileAccessMessages.ts"
import { isHtmlFile } from "./filePaths.ts"
import { MEGABYTE } from "./formatFileSize.ts"
import { checkProjectFileArgs, readProjectFile } from "./readProjectFile.ts"

/** A text file of the project. HTML is refused: the screens that show texts would run it. */
export async function readProjectText(request: { projectId?: string; path?: string }): Promise<string> {
  const file = checkProjectFileArgs({ projectId: request.projectId, filePath: request.path })
  if (isHtmlFile(file.filePath)) throw fileAccessError("html")
  const { octets, nom } = await readProjectFile(file, {
    max: 2 * MEGABYTE,
    tropLourd: FILE_ACCESS_MESSAGES.texteTropLourd,
  })
  // The path may be that of a link: `notes.txt` passes the first check even when the file read is
  // `page.html`.
  if (isHtmlFile(nom)) throw fileAccessError("html")
  return decodeProjectText(octets)
}

export function decodeProjectText(bytes: Uint8Array): string {
  const text = decodeText(bytes)
  // Compared with `undefined` alone, so an empty string still counts as a text.
  if (text === undefined) throw fileAccessError("pasUnTexte")
  return text
}
