/*
 * Shows the contract form embedded and in a window, a read-only window, and the confirmation
 * dialog. One opened value decides which window is mounted, while notices from all of them go
 * through a single dire held by the page. The form keeps its fields as text, parses them on each
 * render to know whether it is valid, and simulates a save with a short wait.
 */
import { useState } from "react"
import { numberForInput, percentForInput } from "#common/amounts/formatAmounts.ts"
import { parseNumber, parsePercent } from "#common/amounts/parseAmounts.ts"
import { confirmThen } from "../confirmation/confirmDialog.tsx"
import { EditPanel } from "../forms/EditPanel.tsx"
import { DateField, NumberField, SelectField, TextField } from "../forms/fields.tsx"
import { useFieldState } from "../forms/useFieldState.ts"
import { GuardedModal } from "../GuardedModal.tsx"
import { lotOptions } from "../lots.tsx"
import { useNotice } from "../useNotice.tsx"
import { EXAMPLE_LOTS } from "./exampleStatements.ts"

export function FormsExample() {
  // Held here rather than in the form, so that a message still shows after the window that sent it
  // is unmounted.
  const { dire, avis } = useNotice()
  // A single value keeps the two windows exclusive. The confirmations are not counted in it: they
  // open through confirmThen, even from inside the read-only window.
  const [opened, setOpened] = useState<"marche" | "lecture" | null>(null)
  const close = () => setOpened(null)
  // The notice is passed to confirmThen as a callback, so the message is tied to the confirmation
  // and not to the click. The calls are marked void because the handlers do not wait for the
  // dialog.
  return (
    <div className="inner">
      <div className="dec">
        <button type="button" className="btn primary" onClick={() => setOpened("marche")}>
          Modifier le marché
        </button>
        <button type="button" className="btn" onClick={() => setOpened("lecture")}>
          Consulter les pièces
        </button>
        <button
          type="button"
          className="btn"
          onClick={() =>
            void confirmThen(
              {
                titre: "Envoyer le certificat n°9 à l’entreprise ?",
                texte: "Il partira de votre boîte, avec la situation en pièce jointe.",
                verbe: "Envoyer",
                ton: "envoi",
              },
              () => dire("Certificat envoyé."),
            )
          }
        >
          Envoyer le certificat
        </button>
      </div>
      <ContractForm integree fermer={() => dire("Formulaire fermé.")} dire={dire} />
      {opened === "marche" && <ContractForm fermer={close} dire={dire} />}
      {opened === "lecture" && (
        <GuardedModal
          consultation
          titre="Pièces du lot 02"
          sous="Établissements Charbonnier-Delacroix & Fils"
          onFermer={close}
          actions={
            <button type="button" className="mbtn" onClick={close}>
              Fermer
            </button>
          }
        >
          <p>Acte d’engagement, cahier des clauses particulières, décomposition du prix global.</p>
          <div className="dec">
            <button
              type="button"
              className="mbtn danger"
              onClick={() =>
                void confirmThen({ titre: "Supprimer l’acte d’engagement ?" }, () => dire("Pièce supprimée."))
              }
            >
              Supprimer une pièce
            </button>
          </div>
        </GuardedModal>
      )}
      {avis}
    </div>
  )
}

/**
 * The caller owns closing: the embedded form gets a notice as fermer, the window gets the function
 * that unmounts it.
 */
interface ContractFormProps {
  integree?: boolean
  fermer: () => void
  dire: (texte: string) => void
}

function ContractForm({ integree, fermer, dire }: ContractFormProps) {
  // Amounts enter as field text, not numbers, so that half-typed input can stay in the field. The
  // rate starts as the fraction 0.05 and is turned into text by percentForInput, which
  // parsePercent must be able to read back.
  const { e, lien } = useFieldState({
    lot: "lot-02",
    montant: numberForInput(412_350.5),
    retenue: percentForInput(0.05),
    notifieLe: "2024-09-12",
    objet: "Charpente métallique et couverture des bâtiments A et B",
  })
  // Stands in for a server call and serves both envoyer and retirer. It resolves to true when
  // accepted and false when refused, instead of throwing.
  const write = async () => {
    // The 700 ms leave time to see the panel while a call is pending.
    await new Promise((resolve) => setTimeout(resolve, 700))
    // Typing exactly "refus" in the Objet field, with no capital or space around it, brings out
    // the refusal; other text is accepted.
    dire(e.objet === "refus" ? "Ce montant dépasse l’enveloppe du projet." : "Marché enregistré.")
    return e.objet !== "refus"
  }
  // The panel is valid only when both texts parse. The test is against null and not for truth,
  // because an amount of 0 is a number and must pass. The error line repeats the test for the
  // amount alone, so an unreadable rate makes the panel invalid without a message here.
  return (
    <EditPanel
      integree={integree}
      titre="Marché du lot 02 — Charpente métallique et couverture"
      sous="Établissements Charbonnier-Delacroix & Fils"
      valide={parseNumber(e.montant) !== null && parsePercent(e.retenue) !== null}
      envoyer={write}
      retirer={write}
      fermer={fermer}
    >
      <div className="ffin-grid">
        <SelectField
          large
          label="Lot"
          lien={lien("lot")}
          options={lotOptions({ lots: EXAMPLE_LOTS }, "À désigner")}
        />
        <NumberField label="Montant du marché HT" lien={lien("montant")} placeholder="0,00" />
        <NumberField label="Retenue de garantie (%)" lien={lien("retenue")} placeholder="5" />
        <DateField label="Notifié le" lien={lien("notifieLe")} />
        <TextField zone large label="Objet" lien={lien("objet")} placeholder="Ce que couvre le marché" />
      </div>
      <label className="ffin-case">
        <input type="checkbox" defaultChecked />
        Reporter le montant dans la prochaine situation de l’entreprise
      </label>
      {parseNumber(e.montant) === null && <p className="ffin-err">Le montant se donne en euros hors taxe.</p>}
    </EditPanel>
  )
}
