/*
 * Holds sample files for the viewer in a table, where an entry pairs a file name with a function
 * that makes its blob. The generated kinds import their builder inside that function, so this
 * module does not load the builder until the document is asked for. `exampleDocument` finds the
 * entry, runs its function and returns the name with the finished blob.
 */
import type { ViewerDocument } from "../../../documents/viewer/savePdf.ts"

/** A document of each kind that a building site receives, made when it is asked for. */
export const EXAMPLE_DOCUMENTS: Record<string, { nom: string; make: () => Promise<Blob> }> = {
  pdf: {
    nom: "Compte rendu n°24.pdf",
    make: async () => (await import("./siteReportPdf.ts")).siteReportPdf(75),
  },
  classeur: {
    nom: "DPGF gros œuvre.xlsx",
    make: async () => (await import("./quantitiesWorkbook.ts")).quantitiesWorkbook(),
  },
  word: {
    nom: "CCTP lot 02 indice C.docx",
    // The photo is drawn first, then handed over to be embedded in the text.
    make: async () => (await import("./specificationWord.ts")).specificationWord(await photo()),
  },
  diapositives: {
    nom: "Point de mars.pptx",
    make: async () => (await import("./meetingSlides.ts")).meetingSlides(),
  },
  image: { nom: "Façade sud.jpg", make: photo },
  texte: { nom: "Relevé du géomètre.txt", make: async () => new Blob([SURVEY]) },
  abime: { nom: "Attestation.docx", make: async () => new Blob(["PK\u0003\u0004 reçu en partie"]) },
}

async function photo(): Promise<Blob> {
  return (await import("./sitePhoto.ts")).sitePhoto()
}

/**
 * Declared below the table, which works because `make` reads it when called, after the module has
 * been evaluated.
 */
const SURVEY = `Relevé du 11/03/2025 — bâtiment A, niveau R+2
Appareil : station totale, étalonnée le 14/01/2025

Point   Altitude (m)   Écart au plan (mm)
P12     187,412        +3
P13     187,408        −1
P14     187,421        +12   hors tolérance : à reprendre avant la chape
P15     187,410        +1
`

export async function exampleDocument(name: string): Promise<ViewerDocument> {
  // The `!` checks nothing at run time: a key missing from the table throws here.
  const { nom, make } = EXAMPLE_DOCUMENTS[name]!
  return { nom, blob: await make() }
}
