/*
 * Runs the three document readers on real bytes, without their workers. Workbooks and
 * presentations are built in memory, and the Word document comes from the examples. The last test
 * gives all three the same oversized archive, as each of them must pass through `unpackArchive`.
 */
import { crc32, deflateRawSync } from "node:zlib"
import { utils, write, type WorkSheet } from "@e965/xlsx"
import { strToU8, Zip, zipSync, type ZipInputFile } from "fflate"
import { expect, test } from "vitest"
import { specificationWord } from "../../kit/examples/documents/specificationWord.ts"
import { readSlides } from "./readSlides.ts"
import { readWord } from "./readWord.ts"
import { readWorkbook } from "./readWorkbook.ts"

/**
 * Written by the same library that reads it back, in the zipped format or in the older binary one,
 * which `readWorkbook` opens without `tameArchive`.
 */
function workbook(sheets: Record<string, WorkSheet>, bookType: "xlsx" | "xls" = "xlsx"): Uint8Array {
  const book = utils.book_new()
  for (const [name, sheet] of Object.entries(sheets)) utils.book_append_sheet(book, sheet, name)
  return new Uint8Array(write(book, { type: "array", bookType }) as ArrayBuffer)
}

test.each(["xlsx", "xls"] as const)("the cells of an .%s read as on a French computer", (bookType) => {
  const cell = (t: "n" | "b" | "s", v: unknown, z?: string) => ({ t, v, z })
  const sheet = {
    A1: cell("n", 1234.5, '#,##0.00\\ "€"'),
    B1: cell("n", 0.125, "0.0%"),
    C1: cell("n", -1234567.891),
    D1: cell("n", 45728, "m/d/yy"),
    E1: cell("n", 45728, "mmmm yyyy"),
    F1: cell("b", true),
    A3: cell("s", "12.50"),
    C3: cell("s", "fin"),
    "!ref": "A1:F3",
  } as unknown as WorkSheet
  // The blank second row is gone, while the hole at B3 stays as an empty text to keep « fin » in
  // its column. « 12.50 » keeps its point because it is a text: only numeric cells get French
  // marks. The number without a format has no thousands separator to turn into a space.
  expect(readWorkbook(workbook({ Lot: sheet }, bookType), bookType)[0]!.rows).toEqual([
    ["1\u202f234,50 €", "12,5%", "-1234567,891", "12/03/2025", "mars 2025", "VRAI"],
    ["12.50", "", "fin"],
  ])
})

test("a long sheet is cut after what tells that it goes on; a sparse one is read to its end", () => {
  const column = (count: number, step: number) =>
    utils.aoa_to_sheet(Array.from({ length: count }, (_, row) => (row % step === 0 ? [row] : [])))
  const sheets = readWorkbook(workbook({ Longue: column(3000, 1), Clairsemée: column(9000, 1000) }), "xlsx")
  // The first reading stops at 2000 rows. « Longue » already has its 501 there, one more than is
  // shown. « Clairsemée » has just two, from rows 0 and 1000, so the workbook is read again in
  // full and gives nine, the last from row 8000.
  expect(sheets.map(({ name, rows }) => [name, rows.length, rows.at(-1)])).toEqual([
    ["Longue", 501, ["500"]],
    ["Clairsemée", 9, ["8000"]],
  ])
})

// In the first case the semicolon of the heading line is taken as the separator, which leaves the
// commas to the texts. The second has none, so the library finds the separator itself; « 007 »
// keeps its zeros and « TRUE » is not translated. Blank lines give no row.
test.each<[string, string, string[][]]>([
  [
    "French, with commas everywhere",
    'Ouvrage;Quantité;Le\r\n"Dalle ""A"", béton, 20 cm";1,5;03/12/2025\r\n\r\n;2,5\r\n',
    [
      ["Ouvrage", "Quantité", "Le"],
      ['Dalle "A", béton, 20 cm', "1,5", "03/12/2025"],
      ["", "2,5"],
    ],
  ],
  [
    "English",
    "ID,Name\n007,TRUE\n",
    [
      ["ID", "Name"],
      ["007", "TRUE"],
    ],
  ],
  ["nothing", "", []],
])("a CSV keeps its texts as written: %s", (_, text, rows) => {
  // An « é » is two bytes in one encoding and one in the other, and both must read the same.
  for (const encoding of ["utf8", "latin1"] as const)
    expect(readWorkbook(Buffer.from(text, encoding), "csv")[0]!.rows).toEqual(rows)
})

test("slides come in their order, with their texts", () => {
  const slide = (...texts: string[]) =>
    strToU8(texts.map((text) => `<a:p><a:t>${text}</a:t></a:p>`).join("\n"))
  // Slide 10 is stored first and must come last: the order is by number, neither by place in the
  // archive nor by alphabet. The « .rels » file must be left out.
  const presentation = zipSync({
    "ppt/slides/slide10.xml": slide("Dix"),
    "ppt/slides/slide9.xml": slide("Neuf &amp;lt; &lt;10&gt;", "sur\ndeux lignes"),
    "ppt/slides/slide1.xml": slide("  "),
    "ppt/slides/_rels/slide1.xml.rels": slide("autre"),
  })
  expect(readSlides(presentation)).toEqual([[], ["Neuf &lt; <10>", "sur\ndeux lignes"], ["Dix"]])
})

test("a Word document keeps its headings, its lists and its tables", async () => {
  const html = await readWord(new Uint8Array(await (await specificationWord()).arrayBuffer()))
  // The class comes from the style map of `readWord`, which turns the « Title » style into this
  // heading.
  expect(html).toContain('<h1 class="titre">Cahier des clauses techniques particulières</h1>')
  expect(html).toContain("<li>Tolérance de planéité : 5 mm sous la règle de 2 m.</li>")
  expect(html).toContain("<td><p>Géomètre</p></td></tr>")
})

/** Little to receive, and far too much to open: the same megabytes of zeros under many names. */
function archiveBomb(): Uint8Array {
  // 16 MiB each: the 20 files below announce 320 MiB, above the 200 MiB that `unpackArchive`
  // accepts.
  const zeros = new Uint8Array(2 ** 24)
  // Compressed once and reused under each name, which keeps the test quick.
  const [deflated, crc] = [deflateRawSync(zeros), crc32(zeros)]
  const pieces: Uint8Array[] = []
  const archive = new Zip((_, piece) => pieces.push(piece))
  for (let index = 1; index <= 20; index++) {
    const file: ZipInputFile = {
      filename: `ppt/slides/slide${index}.xml`,
      compression: 8,
      crc,
      size: zeros.length,
    }
    archive.add(file)
    // The bytes are already compressed, so they go into the archive as they are; `true` marks the
    // file's last piece.
    file.ondata!(null, deflated, true)
  }
  archive.end()
  return Buffer.concat(pieces)
}

test("an archive made to fill the memory is refused before it does", async () => {
  const bomb = archiveBomb()
  expect(bomb.length).toBeLessThan(1_000_000)
  // The refusal rests on the sizes announced in the archive, before any file is unpacked.
  expect(() => readSlides(bomb)).toThrow("trop volumineuse")
  expect(() => readWorkbook(bomb, "xlsx")).toThrow("trop volumineuse")
  await expect(readWord(bomb)).rejects.toThrow("trop volumineuse")
})
