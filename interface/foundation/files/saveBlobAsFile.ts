import { desktopApi } from "../bridge/desktopApi.ts"
import { blobToBase64 } from "./blobToBase64.ts"
import { downloadBlob } from "./downloadBlob.ts"

/**
 * Lets the user choose where to write a produced file; answers the place, or null when they gave up or when the file went
 * to the browser's downloads. A failed writing is the caller's to tell.
 */
export async function saveBlobAsFile(
  blob: Blob,
  fileName: string,
  mimeType: string,
  dialogTitle = "Enregistrer le rapport",
): Promise<string | null> {
  const desktop = desktopApi()
  if (!desktop?.saveFile) {
    downloadBlob(blob, fileName)
    return null
  }
  return desktop.saveFile({ fileName, base64Data: await blobToBase64(blob), mimeType, dialogTitle })
}
