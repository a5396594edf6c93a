import {
  read,
  SSF,
  utils,
  type CellObject,
  type ParsingOptions,
  type WorkBook,
  type WorkSheet,
} from "@e965/xlsx"
import { decodeText } from "#common/bytes/decodeText.ts"
import { frenchDateWords, frenchNumber } from "./frenchCells.ts"
import { SHOWN_ROWS, type Sheet } from "./sheet.ts"
import { isArchive, tameArchive } from "./unpackArchive.ts"

/** A sheet may be a hundred times longer than what is shown of it. */
const FIRST_ROWS = 2000

/** Every sheet as texts, as the workbook writes them on a French computer. */
export function readWorkbook(bytes: Uint8Array, extension: string): Sheet[] {
  const open = extension === "csv" ? csvOpener(bytes) : workbookOpener(bytes)
  const sheets = sheetsOf(open(FIRST_ROWS))
  const isEnough = sheets.every(({ rows, isCut }) => !isCut || rows.length > SHOWN_ROWS)
  return (isEnough ? sheets : sheetsOf(open(0))).map(({ name, rows }) => ({ name, rows }))
}

type Opener = (sheetRows: number) => WorkBook

const SHARED_OPTIONS: ParsingOptions = { dense: true, cellFormula: false, cellHTML: false }

function workbookOpener(bytes: Uint8Array): Opener {
  const tame = isArchive(bytes)
    ? tameArchive(bytes, (name) => !/\/(?:media|embeddings|pivotCache)\//.test(name))
    : bytes
  return (sheetRows) =>
    read(tame, { ...SHARED_OPTIONS, type: "array", sheetRows, cellNF: true, dateNF: "dd/mm/yyyy" })
}

/** Texts as they are written: read as values, 12/03 would become the third of December. */
function csvOpener(bytes: Uint8Array): Opener {
  const text = decodeText(bytes)
  if (text === undefined) throw new Error("Ce fichier n’est pas un texte")
  // French tables are cut by semicolons, since their numbers and their texts are full of commas.
  const FS = /^.*?([;\t])/.exec(text)?.[1]
  return (sheetRows) => read(text, { ...SHARED_OPTIONS, type: "string", raw: true, FS, sheetRows })
}

function sheetsOf({ SheetNames, Sheets }: WorkBook) {
  return SheetNames.map((name) => ({ name, ...rowsOf(Sheets[name]!) }))
}

function rowsOf(sheet: WorkSheet): { rows: string[][]; isCut: boolean } {
  const cells: (CellObject | undefined)[][] = sheet["!data"] ?? []
  const rows: string[][] = []
  // Only the rows that exist: a sheet may have one cell at its very end.
  cells.some((row) => {
    const texts = Array.from(row, (cell) => (cell ? textOf(cell) : ""))
    const width = texts.findLastIndex(Boolean) + 1
    if (width > 0) rows.push(texts.slice(0, width))
    return rows.length > SHOWN_ROWS
  })
  return { rows, isCut: "!fullref" in sheet || cells.length >= FIRST_ROWS }
}

function textOf(cell: CellObject): string {
  const text = utils.format_cell(cell).trim()
  if (cell.t === "b") return cell.v ? "VRAI" : "FAUX"
  if (cell.t !== "n") return text
  return SSF.is_date(String(cell.z ?? "")) ? frenchDateWords(text) : frenchNumber(text)
}
