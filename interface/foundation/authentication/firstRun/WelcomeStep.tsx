/*
 * Renders the opening step of the setup, a short presentation with one button that calls
 * `onSuite`. It keeps no state, and the button takes the focus so that Enter starts the setup.
 */
import { Button } from "antd"
import { SetupStep, type SetupStepNavigation } from "./SetupStep.tsx"

/**
 * Leaves `onRetour` aside, since this step offers no way back.
 */
export function WelcomeStep({ etape, total, onSuite }: SetupStepNavigation) {
  return (
    <SetupStep
      etape={etape}
      total={total}
      titre={
        <>
          Bienvenue dans <em>Orvel Agent</em>
        </>
      }
      actions={
        <Button type="primary" autoFocus onClick={onSuite}>
          Commencer la configuration →
        </Button>
      }
    >
      <p>
        Votre copilote intelligent pour l'analyse de documents BTP, la production de livrables techniques et
        le suivi de chantier.
      </p>
      <p>
        Orvel analyse vos CCTP, notices, plans et devis pour produire des fiches NC, visas, synthèses et
        courriers en quelques minutes.
      </p>
    </SetupStep>
  )
}
