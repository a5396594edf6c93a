import { stat } from "node:fs/promises"
import type { DesktopWindow, NativeDialogs } from "#runtime/desktopRuntime.ts"
import { reel } from "../realPath.ts"
import type { ApprovedRoots as State, ApprovedRootsFile } from "./approvedRootsFile.ts"

/** The folders that the user designated for each project, in the system's own dialog: the only source of any access. */
export interface ApprovedRoots {
  /** Answers the approved folder, null when the user gave up. */
  selectionnerEtAutoriserRacine(projectId: unknown, fenetre: DesktopWindow | null): Promise<string | null>
  racinesApprouvees(projectId: unknown): string[]
  revoquerRacines(projectId: string, racines: string[]): void
}

interface Surroundings {
  file: ApprovedRootsFile
  dialogs: NativeDialogs
  /** What shows documents of that folder must stop at once. */
  surRevocation(projectId: string, racine: string): void
}

export function exigerProjet(projectId: unknown): string {
  if (typeof projectId !== "string" || projectId.trim() === "") {
    throw new Error("Autorisation refusée : projet non identifié")
  }
  return projectId
}

export function createApprovedRoots({ file, dialogs, surRevocation }: Surroundings): ApprovedRoots {
  let state: State | null = null
  const lireEtat = () => (state ??= file.read())

  function racinesApprouvees(projectId: unknown): string[] {
    return [...(lireEtat().get(exigerProjet(projectId)) ?? [])]
  }

  function ecrireEtat(projectId: string, roots: string[]): void {
    lireEtat().set(projectId, roots)
    file.write(lireEtat())
  }

  async function approuverRacine(projectId: string, chemin: string): Promise<string> {
    const racine = await reel(chemin)
    if (!(await stat(racine)).isDirectory()) {
      throw new Error("Autorisation refusée : ce n’est pas un dossier")
    }
    ecrireEtat(projectId, [...new Set([...racinesApprouvees(projectId), racine])])
    return racine
  }

  return {
    racinesApprouvees,
    async selectionnerEtAutoriserRacine(projectId, fenetre) {
      const project = exigerProjet(projectId)
      const chosen = await dialogs.selectFolder({
        title: "Choisir un dossier de travail à rendre visible dans la conversation",
        parent: fenetre ?? undefined,
      })
      return chosen ? approuverRacine(project, chosen) : null
    },
    // Together: a disk that takes no writing must leave none of them open.
    revoquerRacines(projectId, racines) {
      for (const racine of racines) surRevocation(projectId, racine)
      ecrireEtat(
        projectId,
        racinesApprouvees(projectId).filter((root) => !racines.includes(root)),
      )
    },
  }
}
