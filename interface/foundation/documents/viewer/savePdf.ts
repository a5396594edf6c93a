import { saveBlobAsFile } from "../../files/saveBlobAsFile.ts"

export interface ViewerDocument {
  blob: Blob
  /** Name of the file. */
  nom: string
  /** What it holds, in one line. */
  contenu?: string
}

/** A screen that shows transient notices. */
export interface NoticeTarget {
  dire(texte: string): void
}

export const SAVE_FAILED_MESSAGE =
  "Le fichier n’a pas pu être enregistré : vérifiez que le dossier choisi est accessible et que le disque n’est pas plein."

/** Lets the user choose where the PDF goes, and tells the place or the failure. */
export async function savePdf(
  c: NoticeTarget,
  { blob, nom }: ViewerDocument,
  dialogTitle = "Enregistrer le PDF",
): Promise<void> {
  try {
    const path = await saveBlobAsFile(blob, nom, "application/pdf", dialogTitle)
    if (path) c.dire(`PDF enregistré : ${path}`)
  } catch {
    c.dire(SAVE_FAILED_MESSAGE)
  }
}
