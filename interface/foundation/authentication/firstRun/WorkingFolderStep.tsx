/*
 * Renders the optional step that picks the assistant's working folder. The choice is made in the
 * desktop application's folder dialog and handed to the parent through `onDossier`; it comes back
 * as `dossier` to be displayed. The next button is never locked, so the step can be passed without
 * a folder.
 */
import { Button } from "antd"
import { FolderOpen } from "lucide-react"
import { desktopApi } from "../../bridge/desktopApi.ts"
import { SetupStep, type SetupStepNavigation } from "./SetupStep.tsx"

interface WorkingFolderStepProps extends SetupStepNavigation {
  dossier: string
  onDossier(chemin: string): void
}

export function WorkingFolderStep({
  etape,
  total,
  onRetour,
  onSuite,
  dossier,
  onDossier,
}: WorkingFolderStepProps) {
  // Undefined when the page has no desktop bridge; a note then takes the place of the button.
  const desktop = desktopApi()

  async function choose() {
    // A missing bridge gives undefined and a failed call gives null.
    const chosen = await desktop?.selectFolder().catch(() => null)
    // An empty result is dropped, so a folder chosen earlier stays as it was.
    if (chosen) onDossier(chosen)
  }

  return (
    <SetupStep
      etape={etape}
      total={total}
      titre="Dossier de travail"
      actions={
        <>
          <Button onClick={onRetour}>Retour</Button>
          <Button type="primary" autoFocus onClick={onSuite}>
            Suivant →
          </Button>
        </>
      }
    >
      <p>
        Choisissez le dossier où l'assistant pourra lire et écrire vos fichiers (CCTP, plans, livrables).
        Optionnel — modifiable à tout moment dans{" "}
        <span className="first-run-setting">Réglages › Application</span>.
      </p>
      {desktop ? (
        <div className="first-run-folder">
          <Button icon={<FolderOpen aria-hidden size={16} strokeWidth={1.75} />} onClick={choose}>
            Choisir un dossier
          </Button>
          {dossier && <span className="first-run-path">{dossier}</span>}
        </div>
      ) : (
        <p className="first-run-note">
          La sélection d'un dossier n'est disponible que dans l'application desktop Orvel.
        </p>
      )}
    </SetupStep>
  )
}
