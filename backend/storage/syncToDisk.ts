import { closeSync, fsyncSync, openSync, statSync } from "node:fs"

/** Returns once the file, or a folder's list of its files, outlives a power cut. */
export function syncToDisk(path: string): void {
  const isFolder = statSync(path).isDirectory()
  // Windows opens no folder, and sees to their lists itself.
  if (isFolder && process.platform === "win32") return
  const handle = openSync(path, isFolder ? "r" : "r+")
  try {
    fsyncSync(handle)
  } finally {
    closeSync(handle)
  }
}
