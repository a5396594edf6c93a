export type FilePreviewKind = "pdf" | "excel" | "word" | "ppt" | "image" | "text" | "unknown"

const EXTENSIONS: [FilePreviewKind, string[]][] = [
  ["pdf", ["pdf"]],
  ["excel", ["xlsx", "xlsm", "xls", "csv"]],
  ["word", ["docx", "doc"]],
  ["ppt", ["pptx", "ppt"]],
  ["image", ["png", "jpg", "jpeg", "gif", "webp", "svg", "bmp"]],
  ["text", ["md", "txt", "json", "log", "xml", "yml", "yaml"]],
]

/** In lower case; a name without a dot is its own extension: some documents come as « pdf ». */
export function previewExtension(fileName: string): string {
  return fileName.slice(fileName.lastIndexOf(".") + 1).toLowerCase()
}

/** How a document is shown, which its name alone decides. */
export function previewKindOf(fileName: string): FilePreviewKind {
  const extension = previewExtension(fileName)
  return EXTENSIONS.find(([, extensions]) => extensions.includes(extension))?.[0] ?? "unknown"
}
