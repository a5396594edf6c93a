const IMAGES = ".jpg .jpeg .png .gif .bmp .webp .svg"
const DOCUMENTS = ".pdf .doc .docx .pptx .xlsx .odt .odp .ods"
const TEXTS =
  ".txt .md .json .xml .csv .log .js .ts .jsx .tsx .html .css .scss .py .java .cpp .c .h .go .rs .yml .yaml .toml .ini .conf .config"

/** What a paste may attach. Dropped and chosen files are taken whatever they are. */
export const ATTACHMENT_EXTENSIONS: readonly string[] = `${IMAGES} ${DOCUMENTS} ${TEXTS}`.split(" ")

/** In lower case, with its dot; empty without one. */
export function fileExtensionOf(name: string): string {
  const dot = name.lastIndexOf(".")
  return dot < 0 ? "" : name.slice(dot).toLowerCase()
}

export function isImagePath(path: string): boolean {
  return IMAGES.split(" ").includes(fileExtensionOf(path))
}
