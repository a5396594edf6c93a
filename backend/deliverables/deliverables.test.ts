/*
 * Checks deliverables through the calls of a test service, then the Word, HTML and file name
 * writers directly. The first two tests start from `startWithNote`, where a scripted agent writes
 * a note, and follow that note through delivery, change, export and download. Hashes of the bytes
 * received are compared with those announced, which shows that records and files stay in step.
 */
import { createHash } from "node:crypto"
import { rmSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, test } from "vitest"
import type { Deliverable } from "#common/deliverables/deliverable.ts"
import { readDocument } from "#backend/agent/documents/reading/readDocument.ts"
import { startTestService } from "#backend/testing/testService.ts"
import { fileNameFrom } from "./fileNames.ts"
import { writeHtml } from "./writing/writeHtml.ts"
import { writeWord } from "./writing/writeWord.ts"

const LIST = "/api/moex/deliverables"

/** A project for which the agent just wrote a note. */
async function startWithNote() {
  // The scenario makes the agent write a document, and the secret is the one the delivery test
  // sends back as the desktop process.
  const environment = { ORVEL_AGENT_SCENARIO: "document", ORVEL_SHELL_SECRET: "secret" }
  const service = await startTestService({ environment })
  const { call } = service
  const { id: projectId } = (await call("POST", "/api/moex/projects", { name: "Halle" })).body
  // The order matters: the conversation needs the project's id, and the message needs the
  // conversation.
  await call("POST", "/api/moex/conversations/ensure", { conversationId: "c", title: "Brisal", projectId })
  await call("POST", "/api/moex/messages", { conversationId: "c", message: "Écris une note" })
  // The query is added after `projectId`, so it has to start with "&".
  const read = async (query = ""): Promise<Deliverable[]> =>
    (await call("GET", `${LIST}?projectId=${projectId}${query}`)).body.data
  // The message call has been awaited, so the note is expected in the list by now.
  return { ...service, projectId, read, note: (await read())[0]! }
}

test("a document counts as delivered once the desktop process has written exactly its bytes", async () => {
  const { call, projectId, read, note } = await startWithNote()
  const address = `${LIST}/${note.id}/livraison`
  const manifest = (await call("GET", `${address}?projectId=${projectId}`)).body
  expect(manifest).toMatchObject({ etat: "publishable", nom: "Note sur les relevés d’étanchéité.docx" })
  const { body: bytes } = await call("GET", `${LIST}/${note.id}/download`)
  // The manifest has to describe the bytes that are really downloaded, since the desktop process
  // checks what it writes against it.
  expect([bytes.length, createHash("sha256").update(bytes).digest("hex")]).toEqual([
    manifest.octets,
    manifest.sha256,
  ])
  expect([note.sizeBytes, note.contentHash]).toEqual([manifest.octets, manifest.sha256])

  const receipt = { projectId, sha256: manifest.sha256, octets: manifest.octets, chemin: "/plans/Note.docx" }
  const shell = { "x-orvel-shell": "secret" }
  // Each attempt spoils one thing: no secret, a secret one letter short, another project, another
  // hash, another size. The valid parts stay in place, so each status can be put down to a single
  // check.
  const attempts: [number, object, Record<string, string>][] = [
    [403, receipt, {}],
    [403, receipt, { "x-orvel-shell": "secre" }],
    [404, { ...receipt, projectId: "autre" }, shell],
    [409, { ...receipt, sha256: "0".repeat(64) }, shell],
    [409, { ...receipt, octets: 1 }, shell],
  ]
  for (const [status, body, headers] of attempts)
    expect((await call("POST", address, body, headers)).status).toBe(status)
  // The refused attempts must leave no trace on the record.
  expect((await read())[0]!.metaJson.livraisonLocale).toBeUndefined()
  // `racine` is not in the route's schema, so it is dropped without an error, and the delivery
  // read back below holds the three known fields alone.
  expect((await call("POST", address, { ...receipt, racine: "/plans" }, shell)).body).toEqual({ ok: true })
  const { chemin, sha256, octets } = receipt
  expect((await read())[0]!.metaJson.livraisonLocale).toEqual({ chemin, sha256, octets })
  expect((await call("GET", `${address}?projectId=autre`)).status).toBe(404)
})

test("a text changes with its file, and goes out in the formats asked for", async () => {
  const { call, folder, read, note } = await startWithNote()
  const address = `${LIST}/${note.id}`
  // The tag serves the export below, where it must come out as visible text.
  const changed = "Relevés repris le <b>lundi</b>."
  expect((await call("PATCH", address, { content_markdown: changed })).status).toBe(200)
  const [after] = await read("&conversationId=c")
  // The run that wrote the note is still known after the change, as the update touches the text
  // and the file alone.
  expect(after).toMatchObject({ contentMarkdown: changed, metaJson: { run_id: note.metaJson.run_id } })
  // A new hash shows that the Word file was written again along with the text.
  expect(after!.contentHash).not.toBe(note.contentHash)
  expect(await read("&conversationId=autre")).toEqual([])

  const word = await call("GET", `${address}/export?format=docx`)
  // Asking for the stored format gives the saved file itself, byte for byte, not a new document.
  expect(createHash("sha256").update(word.body).digest("hex")).toBe(after!.contentHash)
  // A PDF is answered with an HTML page, which the screens print.
  const page = await call("GET", `${address}/export?format=pdf`)
  expect(page.headers.get("content-type")).toContain("text/html")
  expect(String(page.body)).toContain("Relevés repris le &lt;b&gt;lundi&lt;/b&gt;.")
  const refused = await call("GET", `${address}/export?format=xlsx`)
  expect([refused.status, refused.body.message]).toEqual([404, expect.stringContaining("pas disponible")])

  // The files disappear while the records stay, as when someone cleans the folder by hand: the
  // download must answer 404 and not fail as an internal error.
  rmSync(join(folder, "storage"), { recursive: true })
  expect((await call("GET", `${address}/download`)).status).toBe(404)
})

// The document is read back with the agent's own reader, which gives numbered, bulleted and nested
// items alike as "- ". The test therefore proves the order and the text of the items, not their
// numbers or indents.
test("a markdown text becomes a Word document with its headings, lists and tables", async () => {
  const { folder } = await startTestService()
  const markdown = `## Constat

Un **défaut** \`A1\` [ici](https://exemple.fr).

1. Purger
   - au droit du seuil
2. Reprendre

| Ouvrage | Hauteur |
| --- | --- |
| Seuil | 5 cm |
`
  const file = join(folder, "note.docx")
  writeFileSync(file, await writeWord("Note", markdown))
  expect(await readDocument(file)).toEqual([
    {
      place: "Constat",
      text: "Un défaut A1 ici.\n- Purger\n- au droit du seuil\n- Reprendre\nOuvrage | Hauteur\nSeuil | 5 cm",
    },
  ])
})

// Covers the ways in: a tag in the title, a script in the text, a link that is neither web nor
// mail, and an image. A single match of the pattern fails the test.
test("a page made from a text runs nothing", () => {
  const page = writeHtml("<Note>", "<script>x</script>\n\n[a](javascript:x) ![b](file:///etc/passwd)")
  expect(page).not.toMatch(/<script|javascript:|<img|<Note>/)
})

// The cases cover, in order: refused characters turned into single spaces, an extension already in
// the title, a name reserved by Windows, a title with nothing left once its dots are gone, and a
// cut at 120 characters before the extension.
test.each([
  ["Lot 3 : visa n° 2/B ?", "Lot 3 visa n° 2 B.docx"],
  ["Visa.DOCX", "Visa.docx"],
  ["con", "Document con.docx"],
  ["...", "Document.docx"],
  ["a".repeat(300), `${"a".repeat(120)}.docx`],
])("a title becomes a file name that every system takes: %#", (title, name) => {
  expect(fileNameFrom(title, "docx")).toBe(name)
})
