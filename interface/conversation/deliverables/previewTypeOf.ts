import { fileExtension } from "#interface/foundation/files/filePaths.ts"

interface PreviewType {
  contentType: string
  editable: boolean
  language: string
}

const EXTENSIONS: Record<string, readonly string[]> = {
  markdown: ["md", "markdown"],
  html: ["html", "htm"],
  diff: ["diff", "patch"],
  pdf: ["pdf"],
  ppt: ["ppt", "pptx", "odp"],
  word: ["doc", "docx", "odt"],
  excel: ["xls", "xlsx", "ods", "csv"],
  image: ["png", "jpg", "jpeg", "gif", "bmp", "webp", "svg", "ico", "tif", "tiff", "avif"],
}
const EDITABLE = ["markdown", "html"]

/** How the preview panel shows a file, which its name alone decides; what has no view of its own shows as code. */
export function previewTypeOf(path: string): PreviewType {
  const extension = fileExtension(path)
  const known = Object.keys(EXTENSIONS).find((type) => EXTENSIONS[type]!.includes(extension))
  if (known) return { contentType: known, editable: EDITABLE.includes(known), language: known }
  return { contentType: "code", editable: true, language: extension || "text" }
}
