const HTML_EXTENSIONS = ["html", "htm", "xhtml", "xht", "shtml"]

export function lastSegment(path: string): string {
  return path.split(/[\\/]/).findLast(Boolean) ?? path
}

/** In lower case and without its dot; empty when the file has none. */
export function fileExtension(path: string): string {
  return /\.([^.\\/]*)$/.exec(path)?.[1]?.toLowerCase() ?? ""
}

export function isHtmlFile(path: string): boolean {
  return HTML_EXTENSIONS.includes(fileExtension(path))
}

/** Of any system: a page does not know where its host runs. */
export function isAbsolutePath(path: string): boolean {
  return /^(?:\/|[a-z]:[\\/]|\\\\)/i.test(path)
}

function withSlashes(path: string): string {
  return path.replaceAll("\\", "/")
}

function decoded(target: string): string {
  try {
    return decodeURIComponent(target)
  } catch {
    return target
  }
}

/** The file that a link of a document designates, the document's folder being given; nothing for a web address. */
export function resolveWorkspacePath(
  target: string | undefined,
  root: string | undefined,
): string | undefined {
  if (!target) return undefined
  const path = withSlashes(decoded(target))
  if (isAbsolutePath(path)) return path
  if (/^[a-z][a-z\d+.-]*:/i.test(path) || !root || !isAbsolutePath(root)) return undefined
  return `${withSlashes(root).replace(/\/+$/, "")}/${path}`
}
