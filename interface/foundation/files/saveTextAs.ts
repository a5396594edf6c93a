import { encodeBytesBase64 } from "#common/bytes/base64.ts"
import { desktopApi } from "../bridge/desktopApi.ts"
import { fileAccessError } from "./fileAccessMessages.ts"

/** Lets the user choose where to write a text; answers the place, or null when they gave up. */
export async function saveTextAs({ nom, texte }: { nom?: string; texte: string }): Promise<string | null> {
  const desktop = desktopApi()
  if (!desktop?.saveFile) throw fileAccessError("enregistrementAbsent")
  return desktop.saveFile({
    fileName: nom || "document.txt",
    base64Data: encodeBytesBase64(new TextEncoder().encode(texte)),
    mimeType: "text/plain;charset=utf-8",
    dialogTitle: "Enregistrer sous…",
  })
}
