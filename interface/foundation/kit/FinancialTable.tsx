import clsx from "clsx"
import { Fragment, useContext, type ReactNode } from "react"
import { FinancialPageContext } from "./financialPageContext.ts"
import { useFitsWidth } from "./useFitsWidth.ts"

export interface FinancialTableRow {
  id: string
  /** The `td` elements of the row. */
  cells: ReactNode
  detail?: ReactNode
}

export interface FinancialTableProps {
  rows: FinancialTableRow[]
  heads: ReactNode[]
  /** By column, the class of its head: `r` above right-aligned amounts. */
  align?: string[]
  /** The open row; it belongs to the screen. */
  ouvert?: string | null
  basculer?: (id: string) => void
  /** Rows that never open. */
  statique?: boolean
  vide?: ReactNode
  testid?: string
  /** The `tr` elements of the footer. */
  foot?: ReactNode
}

/** What a row holds that answers clicks and keys of its own. */
const CONTROLS =
  "a, button, input, select, textarea, label, summary, [role='button'], [contenteditable='true']"

/** False in a control of the row, and in a window opened from it but drawn elsewhere. */
function isRowItself(target: Element, row: Element): boolean {
  const control = target.closest(CONTROLS)
  return row.contains(target) && !(control && row.contains(control))
}

/** The data table of the module screens; an open row shows its detail under it or, on the financial page, beside it. */
export function FinancialTable(props: FinancialTableProps) {
  const { rows, heads, align = [], ouvert, basculer, statique = false, vide, testid, foot } = props
  const besideTheTable = useContext(FinancialPageContext)
  const fitsWidth = useFitsWidth()
  const openRow = statique ? undefined : rows.find(({ id }) => id === ouvert)

  if (rows.length === 0)
    return (
      <div className="table-wrap" data-testid={testid}>
        <p className="empty">{vide ?? "Aucune ligne ne correspond à ces filtres."}</p>
      </div>
    )

  const table = (
    <div className="table-wrap" ref={fitsWidth}>
      <table data-testid={testid}>
        <thead>
          <tr>
            {heads.map((head, column) => (
              <th key={column} scope="col" className={align[column] || undefined}>
                {head}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row) => (
            <Fragment key={row.id}>
              {statique ? (
                <tr className="row statique" data-row={row.id}>
                  {row.cells}
                </tr>
              ) : (
                <OpeningRow row={row} isOpen={row === openRow} toggle={() => basculer?.(row.id)} />
              )}
              {row === openRow && !besideTheTable && (
                <tr className="detail">
                  <td colSpan={heads.length}>
                    <div className="detail-c">{row.detail}</div>
                  </td>
                </tr>
              )}
            </Fragment>
          ))}
        </tbody>
        {foot && <tfoot>{foot}</tfoot>}
      </table>
    </div>
  )
  if (!openRow || !besideTheTable) return table
  return (
    <div className="fin-table-detail">
      {table}
      <aside className="fin-detail" aria-label="Détail de la ligne sélectionnée">
        <header>
          <h3>Détail</h3>
          <button
            type="button"
            className="btn sm"
            aria-label="Fermer le détail"
            data-lecture-ok=""
            onClick={() => basculer?.(openRow.id)}
          >
            Fermer
          </button>
        </header>
        {openRow.detail}
      </aside>
    </div>
  )
}

interface OpeningRowProps {
  row: FinancialTableRow
  isOpen: boolean
  toggle: () => void
}

function OpeningRow({ row, isOpen, toggle }: OpeningRowProps) {
  return (
    <tr
      className={clsx("row", isOpen && "open")}
      data-row={row.id}
      tabIndex={0}
      aria-expanded={isOpen}
      onClick={({ target, currentTarget }) => {
        const isSelectingText = window.getSelection()?.isCollapsed === false
        if (!isSelectingText && isRowItself(target as Element, currentTarget)) toggle()
      }}
      onKeyDown={(event) => {
        if (event.target !== event.currentTarget || (event.key !== "Enter" && event.key !== " ")) return
        event.preventDefault()
        toggle()
      }}
    >
      {row.cells}
    </tr>
  )
}
