/*
 * Lays out the kit's small blocks on one page with sample content: pills, flags, lot labels,
 * buttons, gauges, a banner and folding sections. The page holds no state of its own; what opens
 * and closes is kept by the menu and the sections themselves. The buttons and menu items change
 * nothing, so the page serves for looking at styles and states, including disabled, empty and
 * overfull ones.
 */
import { Collapsible } from "../Collapsible.tsx"
import { FinancialBanner } from "../FinancialBanner.tsx"
import { LotLabel } from "../lots.tsx"
import { MenuButton } from "../MenuButton.tsx"
import { MutedText } from "../MutedText.tsx"
import { StatusPill, type PillValue } from "../StatusPill.tsx"
import { EXAMPLE_LOTS } from "./exampleStatements.ts"

/**
 * One pill for each value of `Tone`. The tone is also the React key in the list below, so a tone
 * must not appear twice; a new tone needs a line here to be seen.
 */
const PILLS: PillValue[] = [
  { c: "p-neutral", l: "Brouillon" },
  { c: "p-info", l: "Reçue" },
  { c: "p-warn", l: "À vérifier" },
  { c: "p-ok", l: "Certifiée" },
  { c: "p-bad", l: "Refusée" },
  { c: "p-accent", l: "En cours" },
  { c: "p-muted", l: "Annulée" },
]

/**
 * Several blocks are there for their edge cases. `LotLabel` is drawn once without a lot, and
 * `MutedText` once without children, which shows `MISSING`. The menu's `false` entry is filtered
 * out, so three items are offered, the last one long enough to try the width of the list. Of the
 * two folding sections, the first starts open, while the second has no content in the document
 * until it is pressed.
 */
export function BlocksExample() {
  return (
    <div className="inner">
      <section className="card">
        <h2 className="card-t">Pastilles, signaux et lots</h2>
        <div className="dec">
          {PILLS.map((pill) => (
            <StatusPill key={pill.c} p={pill} />
          ))}
        </div>
        <div className="detail-grid" style={{ marginTop: 18 }}>
          <div>
            <LotLabel lot={EXAMPLE_LOTS[0]} />
          </div>
          <div>
            <LotLabel lot={EXAMPLE_LOTS[3]} />
          </div>
          <div>
            <LotLabel />
          </div>
          <div>
            <MutedText /> <MutedText>Pas de situation ce mois-ci</MutedText>
          </div>
          <div>
            <span className="flag">Retard de 12 jours</span>
            <span className="flag w">Caution à renouveler</span>
            <span className="flag ok">Réserves levées</span>
            <span className="flag neutre">Sans incidence</span>
          </div>
        </div>
      </section>

      <section className="card">
        <h2 className="card-t">
          Boutons
          <MenuButton
            primaire
            libelle="Ajouter"
            testid="exemple-menu"
            items={[
              { l: "Une situation", faire: () => undefined },
              { l: "Un avenant", faire: () => undefined },
              false,
              { l: "Un marché déjà signé, repris depuis son PDF", faire: () => undefined },
            ]}
          />
        </h2>
        <div className="dec">
          <button type="button" className="btn primary">
            Enregistrer
          </button>
          <button type="button" className="btn">
            Annuler
          </button>
          <button type="button" className="btn danger">
            Supprimer
          </button>
          <button type="button" className="btn ghost">
            Passer
          </button>
          <button type="button" className="btn sm">
            Voir
          </button>
          <button type="button" className="linkbtn">
            Voir le certificat
          </button>
          <button type="button" className="btn primary" disabled>
            Enregistrer
          </button>
          <button type="button" className="btn" disabled>
            Annuler
          </button>
        </div>
      </section>

      <section className="card">
        <h2 className="card-t">Jauges</h2>
        <div className="gauges">
          <Gauge titre="Marché consommé" part={52} />
          <Gauge titre="Enveloppe des avenants" part={118} />
          <Gauge titre="Réserves levées" part={0} />
        </div>
      </section>

      <FinancialBanner>
        Orvel a relevé trois situations dans votre boîte ce matin. Elles attendent votre lecture.
      </FinancialBanner>
      <Collapsible titre="Pièces reçues" resume="4 fichiers, 2 à classer" ouvert>
        <p>Situation n°9, mémoire justificatif, attestation de vigilance, caution bancaire.</p>
      </Collapsible>
      <Collapsible titre="Historique" resume="depuis le 12/09/24">
        <p>Marché notifié.</p>
      </Collapsible>
    </div>
  )
}

/**
 * Shows a share in percent as a figure and a bar. The figure is given as it is, but the bar stops
 * at full width: 118 reads "118 %", takes the `hi` class and fills 100%, while 52 fills 52% in the
 * plain class. Exactly 100 is still plain, and 0 leaves the bar empty.
 */
function Gauge({ titre, part }: { titre: string; part: number }) {
  return (
    <div className="gauge">
      <span>{titre}</span>
      <b>{part} %</b>
      <div className={part > 100 ? "bar hi" : "bar"}>
        <span style={{ width: `${Math.min(part, 100)}%` }} />
      </div>
    </div>
  )
}
