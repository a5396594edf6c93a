import { encodeBytesBase64 } from "#common/bytes/base64.ts"
import { FILE_ACCESS_MESSAGES, fileAccessError } from "./fileAccessMessages.ts"
import { fileExtension } from "./filePaths.ts"
import { MEGABYTE } from "./formatFileSize.ts"
import { checkProjectFileArgs, readProjectFile } from "./readProjectFile.ts"

export const IMAGE_TYPES: Readonly<Record<string, string>> = {
  png: "image/png",
  jpg: "image/jpeg",
  jpeg: "image/jpeg",
  gif: "image/gif",
  bmp: "image/bmp",
  webp: "image/webp",
  svg: "image/svg+xml",
  ico: "image/x-icon",
  tif: "image/tiff",
  tiff: "image/tiff",
  avif: "image/avif",
}

function imageType(path: string): string {
  const extension = fileExtension(path)
  if (!Object.hasOwn(IMAGE_TYPES, extension)) throw fileAccessError("pasUneImage")
  return IMAGE_TYPES[extension]!
}

/** An image of the project as the address of an `img`. */
export async function projectImageDataUrl(request: { projectId?: string; path?: string }): Promise<string> {
  const file = checkProjectFileArgs({ projectId: request.projectId, filePath: request.path })
  imageType(file.filePath)
  const { octets, nom } = await readProjectFile(file, {
    max: 20 * MEGABYTE,
    tropLourd: FILE_ACCESS_MESSAGES.imageTropLourde,
  })
  // A link may bear another name than the file that it leads to.
  return `data:${imageType(nom || file.filePath)};base64,${encodeBytesBase64(octets)}`
}

/** For texts, which go on without the image that could not be read. */
export async function projectImageOrNull({
  projectId,
  chemin,
}: {
  projectId?: string
  chemin?: string
}): Promise<string | null> {
  return projectImageDataUrl({ projectId, path: chemin }).catch(() => null)
}
