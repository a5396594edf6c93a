/*
 * Shows the financial table in four situations: detail under the row, detail under the financial
 * page context, rows that do not open, and no rows at all. The first two use the same
 * StatementsTable, so only the context around the second tells them apart.
 */
import { formatEuros } from "#common/amounts/formatAmounts.ts"
import { FinancialPageContext } from "../financialPageContext.ts"
import { FinancialTable } from "../FinancialTable.tsx"
import { LotLabel } from "../lots.tsx"
import { financialPageStyles } from "../styles.ts"
import { EXAMPLE_STATEMENTS } from "./exampleStatements.ts"
import { StatementsTable } from "./StatementsTable.tsx"

export function TablesExample() {
  // ouverte must name an id present in the example statements for a row to start open. Notices are
  // dropped here, hence the empty dire. The style element applies to the whole page while this
  // part is mounted, not just to the tables after it.
  return (
    <div className="inner">
      <style>{financialPageStyles}</style>
      <h2 className="section-t">Le détail sous la ligne</h2>
      <StatementsTable dire={() => undefined} ouverte="s2" />
      <h2 className="section-t">Le détail à côté, sur la page financière</h2>
      <FinancialPageContext value={true}>
        <StatementsTable dire={() => undefined} ouverte="s1" />
      </FinancialPageContext>
      <h2 className="section-t">Des lignes qui ne s’ouvrent pas</h2>
      <FinancialTable
        statique
        heads={["Lot", "Référence", "Marché HT"]}
        align={["", "", "r"]}
        rows={EXAMPLE_STATEMENTS.slice(0, 3).map(({ id, lot, marche }) => ({
          id,
          cells: (
            <>
              <td>
                <LotLabel lot={lot} />
              </td>
              <td className="ref">MAR-2024-{lot.num}</td>
              <td className="r">{formatEuros(marche)}</td>
            </>
          ),
        }))}
      />
      <h2 className="section-t">Rien à montrer</h2>
      <FinancialTable rows={[]} heads={[]} />
    </div>
  )
}
