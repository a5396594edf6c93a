import { randomBytes } from "node:crypto"
import { basename, extname, join } from "node:path"

/** The documents that may be handed to the system: nothing that it would start as a program, a shortcut or a page. */
export const EXTENSIONS = new Set(
  [
    "pdf",
    "doc docx odt rtf",
    "xls xlsx ods csv",
    "ppt pptx odp",
    "txt md",
    "png jpg jpeg gif webp heic heif tif tiff bmp",
  ].flatMap((family) => family.split(" ")),
)
export const OCTETS_MAX = 200 * 1024 * 1024

const NAME_LENGTH = 180
// oxlint-disable-next-line no-control-regex -- control characters are what it removes
const FORBIDDEN_IN_NAMES = /[\u0000-\u001f\u007f/\\:]/g

export type DocumentOpening = { dossier: string; cible: string; octets: Buffer } | { refus: string }

/**
 * Decides where a copy of a document that a page holds is written before the system opens it. Each opening gets a
 * folder of its own, straight under the temporary one: a common parent would belong to the first account that made it
 * and shut the others out.
 */
export function preparerOuverture(request: unknown, racineTemp: string): DocumentOpening {
  const { fileName, base64Data } = (request ?? {}) as Record<string, unknown>
  if (typeof base64Data !== "string") return { refus: "contenu absent" }

  const name = basename(String(fileName || "document.pdf"))
    .replace(FORBIDDEN_IN_NAMES, "_")
    .slice(0, NAME_LENGTH)
  const extension = extname(name).slice(1).toLowerCase()
  if (!EXTENSIONS.has(extension)) {
    return { refus: `type de document non ouvert : « .${extension || "?"} »` }
  }

  if (Buffer.byteLength(base64Data, "base64") > OCTETS_MAX) return { refus: "document trop volumineux" }
  const octets = Buffer.from(base64Data, "base64")
  if (octets.length === 0) return { refus: "document vide" }

  const dossier = join(racineTemp, `orvel-apercu-${randomBytes(12).toString("hex")}`)
  return { dossier, cible: join(dossier, name), octets }
}
