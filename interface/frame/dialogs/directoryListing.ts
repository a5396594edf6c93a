import { statusText } from "#interface/foundation/access/httpErrors.ts"

export interface DirectoryListing {
  /** The folder listed; empty for the root. */
  path: string
  items: { name: string; path: string; isDirectory: boolean; isFile: boolean }[]
  canGoUp?: boolean
  parentPath?: string
}

const ROOT = "__ROOT__"

/** Lists a folder of the serving host; the root for an empty path. Rejects with the sentence to show. */
export async function browseDirectory(path: string, showFiles: boolean): Promise<DirectoryListing> {
  const folder = path === ROOT ? "" : path
  const query = new URLSearchParams({ path: folder, showFiles: String(showFiles) })
  let response: Response
  try {
    response = await fetch(`/api/directory/browse?${query}`, { credentials: "include" })
  } catch (error) {
    throw new Error((error instanceof Error && error.message) || "Failed to load directory", { cause: error })
  }
  const body = (await response.json().catch(() => null)) as
    (Partial<DirectoryListing> & { error?: string }) | null
  if (!response.ok) throw new Error(statusText(response.status, body ? body.error : "Unknown error"))
  if (!Array.isArray(body?.items)) throw new Error("Invalid response from server")
  return { ...body, items: body.items, path: folder }
}
