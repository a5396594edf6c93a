/*
 * Composes a full module screen from header, key figures, tabs, toolbar and table. The search text
 * and the late filter narrow the example statements on each render, and the table receives only
 * what is left. The selected tab marks its button without changing the rows. Notices from the
 * toolbar and from the table share one dire and appear at the end of the page.
 */
import { useState } from "react"
import { foldAccents } from "#common/texts/foldAccents.ts"
import { useNotice } from "../useNotice.tsx"
import { EXAMPLE_STATEMENTS } from "./exampleStatements.ts"
import { StatementsTable } from "./StatementsTable.tsx"

/**
 * A tab with nothing to count leaves compte out rather than giving 0: the markup tests `compte
 * &&`, and React would print a bare 0. The position in the list is what the tab state stores.
 */
const TABS = [
  { titre: "Situations", compte: 6, alerte: true },
  { titre: "Avenants", compte: 3 },
  { titre: "Compte prorata" },
  { titre: "Retenues et cautions", compte: 12 },
  { titre: "Décompte final" },
]

/** A whole module screen, as one is composed. */
export function PageExample() {
  const { dire, avis } = useNotice()
  const [tab, setTab] = useState(0)
  const [search, setSearch] = useState("")
  const [onlyLate, setOnlyLate] = useState(false)
  // Both sides go through foldAccents so they are compared in the same form. An empty search
  // matches every row, since any text includes the empty string. The late filter adds a second
  // condition: the statement must carry a signal.
  const statements = EXAMPLE_STATEMENTS.filter(
    ({ objet, lot, signal }) =>
      foldAccents(`${objet} ${lot.entreprise}`).includes(foldAccents(search)) && (!onlyLate || signal),
  )
  // The key figures are fixed text and do not follow the filters, so they must agree among
  // themselves by hand: 1 742 930 over 3 354 711 gives the 52 % shown, and 84 260 over the same
  // base gives 2,5 %. The table's total does follow the filters, as it is summed from the rows
  // passed in.
  return (
    <div className="inner">
      <header className="head">
        <div>
          <p className="eyebrow">Résidence des Tilleuls · Lyon 8e</p>
          <h1>Situations de travaux</h1>
        </div>
        <div className="head-meta">
          <span className="fresh">À jour à 14 h 05</span>
          <select className="fld op-select" aria-label="Projet">
            <option>Résidence des Tilleuls</option>
            <option>Groupe scolaire Jean-Moulin — extension et restructuration du bâtiment C</option>
          </select>
          <button type="button" className="btn primary">
            Nouvelle situation
          </button>
        </div>
      </header>

      <div className="kpis">
        <Figure titre="Marchés HT" valeur="3 354 711 €" note="6 lots, 5 entreprises" />
        <Figure titre="Certifié à ce jour" valeur="1 742 930 €" note="52 % des marchés" />
        <Figure titre="Avenants signés" valeur="+ 84 260 €" note="2,5 % des marchés" />
        <Figure titre="À vérifier" valeur="2" note="dont 1 depuis plus de 8 jours" />
      </div>

      <div className="tabs" role="tablist">
        {TABS.map(({ titre, compte, alerte }, index) => (
          <button
            key={titre}
            type="button"
            role="tab"
            className="tab"
            aria-selected={index === tab}
            onClick={() => setTab(index)}
          >
            {titre}
            {compte && <span className="cnt">{compte}</span>}
            {alerte && <span className="alert" />}
          </button>
        ))}
      </div>

      <div className="toolbar">
        <div className="tools-l">
          <input
            type="search"
            className="fld field"
            placeholder="Rechercher une entreprise, des travaux"
            value={search}
            onChange={({ target }) => setSearch(target.value)}
          />
          <div className="chips">
            <button
              type="button"
              className="chip-f"
              aria-pressed={onlyLate}
              onClick={() => setOnlyLate(!onlyLate)}
            >
              À reprendre
            </button>
          </div>
        </div>
        <div className="tools-r">
          <button type="button" className="btn sm" onClick={() => dire("Le tableau est dans vos documents.")}>
            Exporter
          </button>
        </div>
      </div>

      <StatementsTable statements={statements} dire={dire} />
      {avis}
    </div>
  )
}

/**
 * Takes amounts already formatted, sign and unit included; nothing is computed or rounded here.
 */
function Figure({ titre, valeur, note }: { titre: string; valeur: string; note: string }) {
  return (
    <div className="kpi">
      <span>{titre}</span>
      <b>{valeur}</b>
      <small>{note}</small>
    </div>
  )
}
