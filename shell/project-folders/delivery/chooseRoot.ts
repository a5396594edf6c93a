import { isAbsolute } from "node:path"
import type { DeliveryResult } from "#common/desktop/orvelDesktop.ts"
import { sousDossierAutorise } from "../placement/targets.ts"
import { rootLabels } from "./rootLabels.ts"
import type { SelectionTokens } from "./selectionTokens.ts"

interface Choice {
  projectId: string
  /** The project's approved folders, in their real form. */
  racines: string[]
  /** The folder that the user asked for, if any. */
  demande?: string
  /** What the page chose in an earlier offer. */
  jeton?: string
}

/** The approved folder that receives a document; with several and nothing to tell them apart, the page chooses. */
export async function chooseRoot(
  { projectId, racines, demande, jeton }: Choice,
  jetons: SelectionTokens,
): Promise<{ racine: string } | DeliveryResult> {
  if (demande) {
    const racine = await findInnermost(racines, demande)
    if (racine) return { racine }
    const raison = "le dossier demandé est hors des racines autorisées ; aucun fichier déposé ailleurs"
    return { etat: "echec", raison }
  }
  if (racines.length === 1) return { racine: racines[0]! }

  const chosen = jeton ? jetons.consommerJeton(jeton, projectId, racines) : null
  if (chosen) return { racine: chosen }
  const labels = rootLabels(racines)
  const offer = racines.map((racine, index) => ({
    jeton: jetons.emettreJeton(projectId, racine),
    libelle: labels[index]!,
  }))
  if (!jeton) return { etat: "selection-required", racines: offer }
  const raison = "Le choix de dossier n’est plus valable. Reprenez la sélection."
  return { etat: "selection-perimee", raison, racines: offer }
}

async function findInnermost(racines: string[], demande: string): Promise<string | null> {
  if (!isAbsolute(demande)) return null
  const folders = await Promise.all(racines.map((racine) => sousDossierAutorise(racine, demande)))
  const containing = racines.filter((_racine, index) => folders[index] !== null)
  return containing.toSorted((left, right) => right.length - left.length)[0] ?? null
}
