import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, onTestFinished, test } from "vitest"
import { writeDemoFolder } from "#backend/demo/folder/writeDemoFolder.ts"
import { listDocuments } from "./listDocuments.ts"
import { projectDocuments } from "./projectDocuments.ts"

function newFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "orvel-documents-"))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}

function openDocuments(folders: string[], files: string[] = []) {
  const reach = { folders, files }
  return projectDocuments({ ORVEL_BOITE_NOIRE: newFolder() }, reach, AbortSignal.timeout(60_000))
}

test("questions find the place that answers them, in every kind of document", async () => {
  const site = newFolder()
  await writeDemoFolder(site, () => "2026-03-02")
  writeFileSync(join(site, "memo.txt"), Buffer.from("Clé du local vélos : gardien, bâtiment B.", "latin1"))
  writeFileSync(join(site, "abîmé.pdf"), "%PDF-1.7 rien de bon")
  const documents = openDocuments([site])
  const find = async (question: string) => {
    const { passages } = await documents.search({ question, limit: 5 })
    return passages[0] && `${passages[0].document.split("/").at(-1)}, ${passages[0].place}`
  }
  expect({
    word: await find("Où est écrite la hauteur du relevé d’ETANCHEITE ?"),
    wordTable: await find("épaisseur isolant"),
    workbook: await find("Quelle entreprise a le gros oeuvre, pour quel montant ?"),
    pdf: await find("À quelle profondeur est la nappe ?"),
    markdown: await find("Quand a lieu la mise en eau ?"),
    trade: await find("Qui est le plombier ?"),
    otherWords: await find("Qui était absent à la dernière réunion ?"),
    nameOfDocument: await find("résume les notes de visite"),
    windowsText: await find("clés du local vélo"),
    nothing: await find("moquette"),
  }).toEqual({
    word: "CCTP lot 03 - Charpente couverture étanchéité.docx, 3. Étanchéité › 3.2 Relevés",
    wordTable: "CCTP lot 03 - Charpente couverture étanchéité.docx, 3. Étanchéité › 3.1 Complexe courant",
    workbook: "Suivi des marchés.xlsx, feuille « Marchés »",
    pdf: "Étude géotechnique G2 PRO.pdf, page 2",
    markdown: "Notes de visite n° 34.md, Toiture",
    trade: "Suivi des marchés.xlsx, feuille « Marchés »",
    otherWords: "Notes de visite n° 34.md, Notes de visite n° 34 – 02/03/26",
    nameOfDocument: "Notes de visite n° 34.md, Notes de visite n° 34 – 02/03/26",
    windowsText: "memo.txt, ",
    nothing: undefined,
  })
  const { searched, unread, withoutText } = await documents.search({ question: "moquette", limit: 5 })
  expect([searched, unread, withoutText]).toEqual([6, 0, [expect.stringMatching(/abîmé\.pdf$/)]])
})

test("a document that changes is read again", async () => {
  const site = newFolder()
  const documents = openDocuments([site])
  const find = async (question: string) => (await documents.search({ question, limit: 5 })).passages.length
  writeFileSync(join(site, "notes.txt"), "Livraison des fenêtres lundi.")
  expect([await find("fenêtres"), await find("parquet")]).toEqual([1, 0])
  writeFileSync(join(site, "notes.txt"), "Livraison du parquet mardi matin.")
  expect([await find("fenêtres"), await find("parquet")]).toEqual([0, 1])
  rmSync(join(site, "notes.txt"))
  expect(await find("parquet")).toBe(0)
})

test("nothing outside the folders can be read, but for the files that the user attached", async () => {
  const [site, outside] = [newFolder(), newFolder()]
  mkdirSync(join(site, "plans"))
  mkdirSync(join(outside, "plans"))
  for (const file of [
    join(site, "plans", "rdc.txt"),
    join(outside, "secret.txt"),
    join(outside, "joint.txt"),
  ])
    writeFileSync(file, "texte")
  symlinkSync(join(outside, "secret.txt"), join(site, "lien.txt"))
  symlinkSync(outside, join(site, "dossier lié"))
  symlinkSync(join(site, "plans"), join(site, "raccourci"))
  symlinkSync(site, join(site, "plans", "boucle"))

  const reach = { folders: [site, "plans", join(site, "absent")], files: [join(outside, "joint.txt")] }
  const names = listDocuments(reach).map(({ name }) => name.split("/").slice(-2).join("/"))
  expect(names).toEqual(["joint.txt", "plans/rdc.txt"])

  const documents = openDocuments(reach.folders, reach.files)
  const [, { name }] = (await documents.list()) as [unknown, { name: string }]
  expect(await documents.read(name)).toMatchObject([{ text: "texte" }])
  for (const escape of [join(outside, "secret.txt"), `${name}/../../../secret.txt`, "secret.txt"])
    expect(await documents.read(escape)).toBeUndefined()
})
