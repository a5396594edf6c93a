/** Where a path relative to a project folder leads; « .. » never climbs out of the folder. */
export function joinProjectPath(root: string, relativePath: string): string {
  const kept: string[] = []
  for (const segment of relativePath.replaceAll("\\", "/").split("/")) {
    if (segment === "..") kept.pop()
    else if (segment !== "" && segment !== ".") kept.push(segment)
  }
  const folder = root.replaceAll("\\", "/").replace(/\/+$/, "")
  // The two slashes that begin the path of a network share stay.
  return [folder, ...kept].join("/").replace(/(?!^)\/{2,}/g, "/")
}

/** The path of an image as a text names it: whole already, or relative to the folder of the conversation. */
export function localImagePath(root: string, source: string): string {
  const isWhole = /^(?:https?:|data:|file:|[/\\]|[a-z]:)/i.test(source)
  return !root || isWhole ? source : joinProjectPath(root, source)
}
