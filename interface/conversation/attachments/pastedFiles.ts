import { diskPathOf, pathOfFile } from "./attachFiles.ts"
import { ATTACHMENT_EXTENSIONS, fileExtensionOf } from "./fileTypes.ts"
import { FILE_TOO_LARGE } from "./uploadFile.ts"

export interface Pasted {
  paths: string[]
  /** A picture lies nowhere on the disk, as a screenshot does. */
  hasRefusedPicture: boolean
  /** Another file could not be attached. */
  isIncomplete: boolean
}

/** Attaches what the clipboard holds, one file after the other. */
export async function attachPastedFiles(files: readonly File[], conversationId: string): Promise<Pasted> {
  const pasted: Pasted = { paths: [], hasRefusedPicture: false, isIncomplete: false }
  const names = new Set<string>()
  for (const file of files) {
    const isOnDisk = (await diskPathOf(file)) !== null
    if (!isOnDisk && isPicture(file)) pasted.hasRefusedPicture = true
    else if (!ATTACHMENT_EXTENSIONS.includes(fileExtensionOf(file.name))) {
      console.warn(`Unsupported file type: ${file.name}`)
      pasted.isIncomplete = true
    } else {
      try {
        pasted.paths.push(await pathOfFile(isOnDisk ? file : renamed(file, names), conversationId))
      } catch (error) {
        if (error instanceof Error && error.message === FILE_TOO_LARGE) throw error
        console.error("Failed to create temporary file:", error)
        pasted.isIncomplete = true
      }
    }
  }
  return pasted
}

export function isPicture({ type }: File): boolean {
  return type.startsWith("image/")
}

/** « plan.pdf », then « plan_2.pdf »: the clipboard may hold several files of one name. */
function renamed(file: File, taken: Set<string>): File {
  const dot = file.name.lastIndexOf(".")
  const end = dot > 0 ? dot : file.name.length
  let name = file.name
  for (let number = 2; taken.has(name); number++)
    name = `${file.name.slice(0, end)}_${number}${file.name.slice(end)}`
  taken.add(name)
  return new File([file], name, { type: file.type || "application/octet-stream" })
}
