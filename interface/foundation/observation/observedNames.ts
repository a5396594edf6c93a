/** The route of a window's hash, without its query. */
export function observedScreenName(hash: string): string {
  const route = hash.replace(/^#/, "").split(/[?#]/)[0]!
  return (route.startsWith("/") ? route : `/${route}`).slice(0, 200)
}

/** The type of an error, never its message. */
export function errorTypeName(error: unknown): string {
  const name = (error as { name?: unknown } | null | undefined)?.name
  return typeof name === "string" && /^[A-Za-z]{1,50}$/.test(name) ? name : "Error"
}

/** The file name and line of a script, without the folders that lead to it. */
export function errorLocation(file: string | undefined, line: number | undefined): string | undefined {
  const name = (file ?? "").split(/[?#]/)[0]!.split(/[/\\]/).at(-1)!
  if (!/^[A-Za-z0-9_.-]{1,60}$/.test(name)) return undefined
  return line && line > 0 ? `${name}:${line}` : name
}
