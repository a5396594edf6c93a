import clsx from "clsx"
import { useState } from "react"
import { SHOWN_ROWS, type Sheet } from "../reading/sheet.ts"
import { PreviewMessage } from "./PreviewMessage.tsx"

export function WorkbookView({ sheets }: { sheets: Sheet[] }) {
  const [active, setActive] = useState(0)
  const sheet = sheets[active]
  if (!sheet) return <PreviewMessage>Classeur vide.</PreviewMessage>
  return (
    <div className="bfp-excel">
      {/* A sheet is read from its beginning, however far the one before was scrolled. */}
      <div key={active} className="bfp-sheet-scroll">
        <SheetTable rows={sheet.rows} />
        {sheet.rows.length > SHOWN_ROWS && (
          <div className="bfp-trunc">Aperçu limité aux {SHOWN_ROWS} premières lignes.</div>
        )}
      </div>
      {sheets.length > 1 && (
        <div className="bfp-tabs" role="tablist" aria-label="Feuilles du classeur">
          {sheets.map(({ name }, index) => (
            <button
              key={index}
              type="button"
              role="tab"
              aria-selected={index === active}
              className={clsx("bfp-tab", index === active && "bfp-tab-on")}
              onClick={() => setActive(index)}
            >
              {name}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}

function SheetTable({ rows }: { rows: string[][] }) {
  const shown = rows.slice(0, SHOWN_ROWS)
  const width = Math.max(0, ...shown.map(({ length }) => length))
  return (
    <table className="bfp-table">
      <tbody>
        {shown.map((cells, row) => (
          <tr key={row}>
            <th scope="row" className="bfp-rowhead">
              {row + 1}
            </th>
            <SheetCells cells={cells} width={width} />
          </tr>
        ))}
      </tbody>
    </table>
  )
}

function SheetCells({ cells, width }: { cells: string[]; width: number }) {
  // A text alone on its row runs over the blank cells after it, as in the workbook.
  if (cells.length === 1 && width > 1) {
    return (
      <td colSpan={width} className="bfp-alone">
        {cells[0]}
      </td>
    )
  }
  return Array.from({ length: width }, (_, column) => (
    <td key={column} className={isFigure(cells[column]) ? "bfp-figure" : undefined}>
      {cells[column]}
    </td>
  ))
}

/** An amount, a quantity or a rate, which reads best with its digits under those of the others. */
function isFigure(text = ""): boolean {
  return /^[-+(]?\d[\d\s.,]*[)%€]?$/.test(text)
}
