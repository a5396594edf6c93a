import { read, utils } from "@e965/xlsx"
import type { Part } from "./readDocument.ts"

const MAX_ROWS = 20_000
/** Titles and notes often stand above a table. */
const ROWS_ABOVE = 20

export async function readWorkbook(bytes: Uint8Array): Promise<Part[]> {
  const workbook = read(bytes, { dense: true, sheetRows: MAX_ROWS, cellDates: true })
  return workbook.SheetNames.flatMap((name) => {
    const place = `feuille « ${name} »`
    const rows = utils
      .sheet_to_json<unknown[]>(workbook.Sheets[name]!, {
        header: 1,
        raw: false,
        blankrows: false,
        defval: "",
      })
      .map((cells) => cells.map((cell) => inFrench(String(cell).replace(/\s+/g, " ").trim())))
    const titles = rowOfTitles(rows)
    const above = rows.slice(0, Math.max(0, titles)).map(lineOf).join("\n")
    const table = rows
      .slice(titles + 1)
      .map(lineOf)
      .join("\n")
    return [
      { place, text: above },
      { place, text: table, columns: titles < 0 ? undefined : lineOf(rows[titles]!) },
    ]
  })
}

/** The library writes « 1,248.50 » for what the user’s own program shows as « 1 248,50 ». */
function inFrench(cell: string): string {
  if (!/^-?\d{1,3}(,\d{3})+(\.\d+)?\b/.test(cell)) return cell
  return cell.replace(/[,.]/g, (sign) => (sign === "," ? "\u202f" : ","))
}

/** The first row about as wide as the table itself; -1 when the sheet is no table. */
function rowOfTitles(rows: string[][]): number {
  const widths = rows.slice(0, ROWS_ABOVE).map((cells) => cells.filter(Boolean).length)
  const widest = Math.max(0, ...widths)
  return widest < 2 ? -1 : widths.findIndex((width) => width >= widest * 0.6)
}

function lineOf(cells: string[]): string {
  return cells.join(" | ").replace(/(\s*\|\s*)+$/, "")
}
