import { isImagePath } from "./fileTypes.ts"

export interface AttachmentDetails {
  /** Bytes. */
  taille: number
  /** Address of the picture itself. */
  image?: string
}

const KEPT = 200

/** What the page saw of the files it attached, by path: a path alone tells neither size nor picture. */
const known = new Map<string, AttachmentDetails>()

export function rememberAttachment(path: string, file: File): void {
  forget(path)
  known.set(path, { taille: file.size, ...(isImagePath(path) && { image: URL.createObjectURL(file) }) })
  if (known.size > KEPT) forget(known.keys().next().value!)
}

export function attachmentDetailsOf(path: string): AttachmentDetails | undefined {
  return known.get(path)
}

function forget(path: string): void {
  const image = known.get(path)?.image
  if (image) URL.revokeObjectURL(image)
  known.delete(path)
}
