import type { CSSProperties } from "react"
import { SHOWN_COLUMNS, SHOWN_ROWS, type Sheet } from "../reading/sheet.ts"

export function SheetTable({ rows }: Pick<Sheet, "rows">) {
  const shown = rows.slice(0, SHOWN_ROWS).map((cells) => cells.slice(0, SHOWN_COLUMNS))
  const widths = columnWidths(shown)
  return (
    <div className="bfp-sheet-scroll">
      <table className="bfp-table" style={{ "--colonnes": widths.join(" ") } as CSSProperties}>
        <tbody>
          {shown.map((cells, row) => (
            <tr key={row}>
              <th scope="row" className="bfp-rowhead">
                {row + 1}
              </th>
              {isTitle(cells) ? (
                <td className="bfp-alone">{cells[0]}</td>
              ) : (
                widths.map((_, column) => (
                  <td key={column} className={FIGURE.test(cells[column] ?? "") ? "bfp-figure" : undefined}>
                    {cells[column]}
                  </td>
                ))
              )}
            </tr>
          ))}
        </tbody>
      </table>
      {rows.length > SHOWN_ROWS && (
        <div className="bfp-trunc">Aperçu limité aux {SHOWN_ROWS} premières lignes.</div>
      )}
      {rows.some(({ length }) => length > SHOWN_COLUMNS) && (
        <div className="bfp-trunc">Aperçu limité aux {SHOWN_COLUMNS} premières colonnes.</div>
      )}
    </div>
  )
}

/** An amount, a quantity or a rate, which reads best with its digits under those of the others. */
const FIGURE = /^[-+(]?\d[\d\s.,]*[)%€]?$/

/** A text alone on its row runs over the blank cells after it, as in the workbook. */
function isTitle(cells: string[]): boolean {
  return cells.length === 1
}

/**
 * Known before anything is drawn, the widths let the browser lay out only the rows in sight: a table that finds them by
 * itself would hold the page for seconds.
 */
function columnWidths(rows: string[][]): string[] {
  const longest: number[] = []
  for (const cells of rows) {
    if (isTitle(cells)) continue
    for (const [column, text] of cells.entries())
      longest[column] = Math.max(longest[column] ?? 0, ...text.split("\n").map(({ length }) => length))
  }
  return longest.map((length) => `min(340px, ${Math.max(length, 3) + 3}ch)`)
}
