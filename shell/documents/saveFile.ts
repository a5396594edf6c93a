import type { DesktopRuntime, DesktopWindow } from "#runtime/desktopRuntime.ts"
import { replaceFile } from "./replaceFile.ts"

/** Writes a page's document where the user chooses; answers its path, null when nothing was saved. */
export async function saveFile(
  runtime: DesktopRuntime,
  parent: DesktopWindow | null,
  request: unknown,
): Promise<string | null> {
  const { base64Data, fileName, dialogTitle } = (request ?? {}) as Record<string, unknown>
  if (!parent || typeof base64Data !== "string") return null
  const path = await runtime.dialogs.saveFile({
    title: String(dialogTitle || "Enregistrer le document"),
    fileName: String(fileName || "document.pdf"),
    parent,
  })
  if (!path) return null
  await replaceFile(path, Buffer.from(base64Data, "base64"))
  return path
}
