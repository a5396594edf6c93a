/*
 * Renders the setup step where the user has to tick the terms before going on. The tick is owned
 * by the parent: `accepte` comes in, `onAccepte` reports a change, and the same value unlocks the
 * next button. The link to the full terms opens either the deployment's own page in a new tab or a
 * modal with the text built into the application.
 */
import { Button, Checkbox, Modal } from "antd"
import { useState } from "react"
import { deploymentSettings } from "../../access/deploymentSettings.ts"
import { LegalPage } from "../terms/LegalPage.tsx"
import { SetupStep, type SetupStepNavigation } from "./SetupStep.tsx"

interface TermsStepProps extends SetupStepNavigation {
  /**
   * The parent keeps this value, so the parent also decides whether the tick survives going back a
   * step.
   */
  accepte: boolean
  onAccepte(accepte: boolean): void
}

export function TermsStep({ etape, total, onRetour, onSuite, accepte, onAccepte }: TermsStepProps) {
  return (
    <SetupStep
      etape={etape}
      total={total}
      titre="Conditions d'utilisation"
      actions={
        <>
          <Button onClick={onRetour}>Retour</Button>
          <Button type="primary" disabled={!accepte} onClick={onSuite}>
            Suivant →
          </Button>
        </>
      }
    >
      <p className="first-run-warning">
        Les livrables produits par Orvel sont générés par IA et constituent une aide à la décision. Ils ne
        remplacent pas le jugement d'un professionnel qualifié.
      </p>
      <p>
        Vos documents sont analysés via l'API Anthropic (connexion chiffrée). Vos données sont hébergées chez
        des sous-traitants conformes RGPD (liste détaillée dans la politique de confidentialité) et restent
        cloisonnées par organisation.
      </p>
      <p>
        <WholeTerms />
      </p>
      <Checkbox autoFocus checked={accepte} onChange={(event) => onAccepte(event.target.checked)}>
        J'ai lu et j'accepte les conditions générales d'utilisation
      </Checkbox>
    </SetupStep>
  )
}

/** On the product's site; here when the deployment names no page, since nobody accepts what cannot be read. */
function WholeTerms() {
  // Used by the modal alone, yet declared before the early return below, because hooks have to run
  // in the same order on each render.
  const [shown, setShown] = useState(false)
  const { termsUrl } = deploymentSettings
  // An empty address counts as none and leads to the modal.
  if (termsUrl)
    return (
      <a href={termsUrl} target="_blank" rel="noopener noreferrer">
        Lire les CGU complètes →
      </a>
    )
  // With no footer, the modal has no buttons, and `onCancel` is what closes it.
  return (
    <>
      <button type="button" className="first-run-link" onClick={() => setShown(true)}>
        Lire les CGU complètes →
      </button>
      <Modal open={shown} footer={null} width="min(92vw, 760px)" onCancel={() => setShown(false)}>
        <LegalPage />
      </Modal>
    </>
  )
}
