/*
 * Lists statements in a financial table with a row menu, an unfolding detail and a total at the
 * foot. The table component works on ids: it reports a clicked id, and the state here decides
 * which single row is open. Cells and detail are built from the same statement, and the amounts in
 * both come from the contract amount multiplied by the cumulative progress, a fraction of 1.
 */
import { useState } from "react"
import { formatEuros, formatEurosCents, formatPercent } from "#common/amounts/formatAmounts.ts"
import { formatShortDate } from "#common/calendar/formatShortDate.ts"
import { FinancialTable } from "../FinancialTable.tsx"
import { LotLabel } from "../lots.tsx"
import { MenuButton } from "../MenuButton.tsx"
import { StatusPill } from "../StatusPill.tsx"
import { EXAMPLE_STATEMENTS, type ExampleStatement } from "./exampleStatements.ts"

/**
 * With no statements given, all the examples are shown; ouverte is the id of the row to open at
 * first.
 */
interface StatementsTableProps {
  statements?: ExampleStatement[]
  dire: (texte: string) => void
  ouverte?: string | null
}

export function StatementsTable({
  statements = EXAMPLE_STATEMENTS,
  dire,
  ouverte = null,
}: StatementsTableProps) {
  // ouverte is read at the first render only; changing the prop later does not move the open row.
  // The id also stays here while a filter hides its row.
  const [open, setOpen] = useState(ouverte)
  // Sums the work done, not the contracts: 200 000 at 0.35 adds 70 000. An empty list gives 0.
  const total = statements.reduce((sum, { marche, cumul }) => sum + marche * cumul, 0)
  // Eight columns have to stay in step: heads, align, the cells of each row, and the foot, whose
  // spans add up to 3 + 1 + 4. Clicking the open row sets null and closes it; clicking another
  // replaces it, so two are never open together.
  return (
    <FinancialTable
      testid="exemple-situations"
      heads={["Lot", "N°", "Travaux du mois", "Marché HT", "Avancement", "Reçue le", "État", ""]}
      align={["", "r", "", "r", "r", "r", "", ""]}
      ouvert={open}
      basculer={(id) => setOpen(id === open ? null : id)}
      rows={statements.map((statement) => ({
        id: statement.id,
        cells: <StatementCells statement={statement} dire={dire} />,
        detail: <StatementDetail statement={statement} />,
      }))}
      foot={
        <tr>
          <td colSpan={3}>Total certifié</td>
          <td className="r">{formatEuros(total)}</td>
          <td colSpan={4} />
        </tr>
      }
    />
  )
}

/**
 * Returns eight bare cells in the order of the heads, leaving the row element to the table.
 */
function StatementCells({ statement, dire }: { statement: ExampleStatement; dire: (texte: string) => void }) {
  const { lot, numero, objet, marche, cumul, statut, recueLe, signal } = statement
  // A statement without a received date gets a muted date cell, and its menu loses the correction
  // entry: the condition leaves false in the list in place of an item. The test id carries the
  // statement's id so that each menu can be found separately.
  return (
    <>
      <td>
        <LotLabel lot={lot} />
      </td>
      <td className="r">{numero}</td>
      <td className="objet">
        {objet}
        {signal && <span className={`flag ${signal.ton}`}>{signal.texte}</span>}
      </td>
      <td className="r">{formatEuros(marche)}</td>
      <td className="r">{formatPercent(cumul)}</td>
      <td className={recueLe ? "r" : "r muted"}>{formatShortDate(recueLe)}</td>
      <td>
        <StatusPill p={statut} />
      </td>
      <td className="r">
        <MenuButton
          libelle="⋯"
          testid={`exemple-menu-${statement.id}`}
          items={[
            { l: "Voir le certificat", faire: () => dire(`Certificat n°${numero} ouvert.`) },
            recueLe !== null && { l: "Demander une correction", faire: () => dire("Correction demandée.") },
            { l: "Supprimer la situation", faire: () => dire("Situation supprimée.") },
          ]}
        />
      </td>
    </>
  )
}

function StatementDetail({ statement: { lot, marche, cumul } }: { statement: ExampleStatement }) {
  // The calculation shows three lines from one product. With a contract of 100 000 and progress of
  // 0.5, the work is 50 000, the retention -2 500 and the net 47 500. The factors 0.05 and 0.95
  // must add up to 1 and match the 5 % in the label, so a new rate means changing all three. A lot
  // with no company yet shows "À désigner".
  return (
    <>
      <ol className="timeline">
        <li>Reçue</li>
        <li className="cur">À vérifier</li>
        <li>Certifiée</li>
        <li>Transmise au maître d’ouvrage</li>
        <li>Payée</li>
      </ol>
      <dl className="detail-grid">
        <div>
          <dt>Entreprise</dt>
          <dd>{lot.entreprise ?? "À désigner"}</dd>
        </div>
        <div>
          <dt>Lot</dt>
          <dd>{lot.designation}</dd>
        </div>
        <div>
          <dt>Commentaire</dt>
          <dd>
            <input className="fld" aria-label="Commentaire" placeholder="Noter un point à reprendre" />
          </dd>
        </div>
      </dl>
      <div className="calc">
        <span>Travaux cumulés</span>
        <span>{formatEurosCents(marche * cumul)}</span>
        <span>Retenue de garantie (5 %)</span>
        <span>{formatEurosCents(-marche * cumul * 0.05)}</span>
        <span className="fw">Net à payer HT</span>
        <span className="fw">{formatEurosCents(marche * cumul * 0.95)}</span>
      </div>
      <div className="dec">
        <button type="button" className="btn primary">
          Certifier
        </button>
        <button type="button" className="btn">
          Refuser
        </button>
      </div>
    </>
  )
}
