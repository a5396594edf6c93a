import { isAbsolutePath } from "#interface/foundation/files/filePaths.ts"

/** Where a file that a message names lies. */
export function workspaceFilePath(path: string, workspace: string | undefined): string {
  if (!path || !workspace || isAbsolutePath(path)) return path
  const inside = path.replaceAll("\\", "/").replace(/^\.?\//, "")
  return `${workspace.replaceAll("\\", "/")}/${inside}`.replace(/(?<=.)\/{2,}/g, "/")
}
