import { utils, write } from "@e965/xlsx"
import type { Sheet } from "../draft.ts"

const MAX_COLUMN = 60

export function writeWorkbook(sheets: Sheet[]): Uint8Array<ArrayBuffer> {
  const workbook = utils.book_new()
  for (const { name, rows } of sheets) {
    const sheet = utils.aoa_to_sheet(rows)
    sheet["!cols"] = (rows[0] ?? []).map((_, column) => ({ wch: widthOf(rows, column) }))
    utils.book_append_sheet(workbook, sheet, sheetName(name), true)
  }
  return new Uint8Array(write(workbook, { type: "array", bookType: "xlsx", compression: true }))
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
