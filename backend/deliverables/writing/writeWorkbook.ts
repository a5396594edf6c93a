import { type CellObject, utils, write } from "@e965/xlsx"
import type { Sheet } from "../draft.ts"

const MAX_COLUMN = 60

type Cell = Sheet["rows"][number][number]

export function writeWorkbook(sheets: Sheet[]): Uint8Array<ArrayBuffer> {
  const workbook = utils.book_new()
  for (const { name, rows } of sheets) {
    const [titles = []] = rows
    const sheet = utils.aoa_to_sheet(
      rows.map((cells) => cells.map((cell, column) => withFormat(cell, String(titles[column])))),
    )
    sheet["!cols"] = (rows[0] ?? []).map((_, column) => ({ wch: widthOf(rows, column) }))
    utils.book_append_sheet(workbook, sheet, sheetName(name), true)
  }
  return new Uint8Array(write(workbook, { type: "array", bookType: "xlsx", compression: true }))
}

/** Amounts are read in thousands, a year or a number of lot as they are. */
function withFormat(cell: Cell, title: string): Cell | CellObject {
  if (typeof cell !== "number" || !/montant|prix|total|co[uû]t|€|\b(HT|TTC)\b/i.test(title)) return cell
  return { t: "n", v: cell, z: Number.isInteger(cell) ? "#,##0" : "#,##0.00" }
}

function widthOf(rows: Sheet["rows"], column: number): number {
  const lengths = rows.map((row) => String(row[column] ?? "").length)
  return Math.min(MAX_COLUMN, Math.max(...lengths) + 2)
}

/** Workbooks refuse these characters in a sheet's name, and more than 31 of any. */
function sheetName(name: string): string {
  return (
    name
      .replace(/[\\/?*[\]:]/g, " ")
      .trim()
      .slice(0, 28) || "Feuille"
  )
}
