/*
 * Writes four documents into a folder, in three formats made by their writers and one plain
 * Markdown text. The same `day` goes to the contracts and the notes, so their dates agree.
 */
import { mkdirSync, writeFileSync } from "node:fs"
import { dirname, join } from "node:path"
import { writeWord } from "#backend/deliverables/writing/writeWord.ts"
import { writeWorkbook } from "#backend/deliverables/writing/writeWorkbook.ts"
import type { DemoSite } from "../demoSite.ts"
import { CCTP_ROOFING, SOIL_REPORT } from "./siteDocuments.ts"
import { contractSheets, meetingNotes } from "./siteFollowUp.ts"
import { writePdf } from "./writePdf.ts"

/** The documents of the demonstration site, as a folder of the user's computer. */
export async function writeDemoFolder(folder: string, day: DemoSite["day"]): Promise<void> {
  // Every content is ready before the first write: if a writer fails, the disk is left untouched.
  const documents: [path: string, content: string | Uint8Array][] = [
    [
      "01 - Marchés/CCTP lot 03 - Charpente couverture étanchéité.docx",
      await writeWord("CCTP – Lot 03 Charpente, couverture, étanchéité", CCTP_ROOFING),
    ],
    ["01 - Marchés/Suivi des marchés.xlsx", writeWorkbook(contractSheets(day))],
    [
      "02 - Études/Étude géotechnique G2 PRO.pdf",
      await writePdf("Étude géotechnique de conception G2 PRO", SOIL_REPORT),
    ],
    ["03 - Réunions/Notes de visite n° 34.md", meetingNotes(day)],
  ]
  for (const [path, content] of documents) {
    const file = join(folder, path)
    // The paths hold a subfolder, which must exist before the write; `recursive` also accepts one
    // that is already there. A file of the same name is then replaced.
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, content)
  }
}
