/*
 * Checks how raw header and provider values become the fields of a message: address lists, one
 * written recipient, an ISO date and the attachments worth listing. The rows lean towards
 * malformed or absent input, where each function must answer with a fallback and not throw.
 */
import { expect, it } from "vitest"
import { adresse, dateIso, listeAdresses, piecesGmail, piecesOutlook } from "./mailFields.ts"

// In the third row the escaped quote does not close the name, so the comma after it still belongs
// to the name. Items left blank are dropped.
it.each([
  ['"Martin, Anne" <a@b.fr>, c@d.fr', ['"Martin, Anne" <a@b.fr>', "c@d.fr"]],
  ['"Lot \\"gros œuvre\\", site" <a@b.fr>,c@d.fr', ['"Lot \\"gros œuvre\\", site" <a@b.fr>', "c@d.fr"]],
  ['"Cote 3\\", sud" <a@b.fr>, c@d.fr', ['"Cote 3\\", sud" <a@b.fr>', "c@d.fr"]],
  [" , ,", []],
  [undefined, []],
])("parts the addresses of %j", (header, addresses) => {
  expect(listeAdresses(header)).toEqual(addresses)
})

it.each([
  [{ address: "a@b.fr", name: "Anne" }, "Anne <a@b.fr>"],
  [{ address: "a@b.fr", name: "a@b.fr" }, "a@b.fr"],
  [{ name: "Anne" }, ""],
])("writes the recipient %j", (emailAddress, text) => {
  expect(adresse({ emailAddress })).toBe(text)
})

// A readable header wins over the reception time: 09:00 at +0100 gives 08:00 UTC. With neither
// usable, the date is the epoch.
it.each([
  ["Mon, 9 Mar 2026 09:00:00 +0100 (CET)", "1", "2026-03-09T08:00:00.000Z"],
  ["hier", "1773043200000", "2026-03-09T08:00:00.000Z"],
  ["hier", "0", "1970-01-01T00:00:00.000Z"],
  [undefined, undefined, "1970-01-01T00:00:00.000Z"],
])("dates a message sent %j and received %j", (header, received, date) => {
  expect(dateIso(header, received)).toBe(date)
})

// "logo" has no `attachmentId`, hence nothing to fetch, and the item attachment is not a file:
// both are left out.
it("lists the attachments that have a content to fetch", () => {
  const piece = (filename: string, attachmentId?: string) => ({ filename, body: { attachmentId, size: 3 } })
  const payload = {
    ...piece("racine", "1"),
    parts: [{ parts: [piece("a.pdf", "2")] }, piece("logo"), piece("b", "3")],
  }
  expect(piecesGmail(payload).map(({ filename }) => filename)).toEqual(["racine", "a.pdf", "b"])
  expect(
    piecesOutlook([
      { "@odata.type": "#microsoft.graph.fileAttachment", id: "1" },
      { "@odata.type": "#microsoft.graph.itemAttachment", id: "2", name: "Mail joint" },
    ]),
  ).toEqual([{ attachmentId: "1", filename: "piece-jointe", mimeType: "application/octet-stream", size: 0 }])
})
