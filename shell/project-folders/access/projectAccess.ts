import type { DisplayableFolder } from "#common/desktop/orvelDesktop.ts"
import { type ApprovedRoots, exigerProjet } from "../approval/approvedRoots.ts"
import type { LocalBackend } from "../backendCalls.ts"
import { otherComputerOf, reel, sousRacine } from "../realPath.ts"
import { lireDossiersDuServeur } from "./announcedFolders.ts"

/** Answers the real path of what a page named, or fails: callers work on that path alone. */
export type PathGuard = (projectId: unknown, cible: unknown) => Promise<string>

/** What may be opened: the folders that are both approved on this computer and announced by the backend in this run. */
export interface ProjectAccess {
  synchroniser(projectId: unknown, jeton: unknown): Promise<DisplayableFolder[]>
  racinesEffectives(projectId: string): string[]
  exigerCheminAutorise: PathGuard
}

export function createProjectAccess(backend: LocalBackend, approvals: ApprovedRoots): ProjectAccess {
  /** The folders announced in this run, and the synchronisation that brought them. */
  const autoritatif = new Map<string, { folders: string[]; rank: number }>()
  let lastRank = 0

  function racinesEffectives(projectId: string): string[] {
    const announced = autoritatif.get(projectId)
    if (!announced) {
      throw new Error(
        "Accès refusé : ce projet n’a pas été synchronisé pour cette session. Ouvrez le projet pour recharger ses dossiers de travail.",
      )
    }
    return approvals.racinesApprouvees(projectId).filter((root) => announced.folders.includes(root))
  }

  function dossiersAffichables(projectId: string, folders: string[]): DisplayableFolder[] {
    const approved = approvals.racinesApprouvees(projectId)
    return folders.map((chemin) => ({
      chemin,
      etat: approved.some((root) => sousRacine(chemin, root)) ? "authorized" : "reauthorization-required",
    }))
  }

  return {
    racinesEffectives,

    async synchroniser(projectId, jeton) {
      const project = exigerProjet(projectId)
      lastRank += 1
      const rank = lastRank
      // What the user approves while the backend answers is not for this answer to judge.
      const approved = approvals.racinesApprouvees(project)
      const located = await locateFolders(await lireDossiersDuServeur(backend, project, jeton))
      const withdrawn = await findWithdrawn(approved, located)
      const folders = located.map(({ chemin }) => chemin)

      const current = autoritatif.get(project)
      // Of two at once, the one started last holds, whichever ends first.
      if (current && current.rank > rank) return dossiersAffichables(project, current.folders)
      autoritatif.set(project, { folders, rank })
      if (withdrawn.length > 0) approvals.revoquerRacines(project, withdrawn)
      return dossiersAffichables(project, folders)
    },

    async exigerCheminAutorise(projectId, cible) {
      const project = exigerProjet(projectId)
      if (typeof cible !== "string" || cible === "") throw new Error("Accès refusé : chemin absent")
      const exigerRacine = (convient: (root: string) => boolean) => {
        if (racinesEffectives(project).some(convient)) return
        throw new Error("Accès refusé : ce chemin n’appartient à aucun dossier autorisé pour ce projet")
      }
      // A text that someone sent may name an image there, and only to look for it would already sign the user in.
      const computer = otherComputerOf(cible)
      if (computer) exigerRacine((root) => otherComputerOf(root) === computer)
      const path = await reel(cible).catch(() => {
        throw new Error("Accès refusé : chemin introuvable")
      })
      exigerRacine((root) => sousRacine(path, root))
      return path
    },
  }
}

interface LocatedFolder {
  /** As announced when it is not on this computer. */
  chemin: string
  isHere: boolean
}

function locateFolders(announced: string[]): Promise<LocatedFolder[]> {
  return Promise.all(
    announced.map((folder) =>
      reel(folder).then(
        (chemin) => ({ chemin, isHere: true }),
        () => ({ chemin: folder, isHere: false }),
      ),
    ),
  )
}

/**
 * The approved folders that are no longer announced. While a disk is away, nothing tells where an announced link leads:
 * what is away too keeps its approval, which opens nothing until it is found announced.
 */
async function findWithdrawn(approved: string[], folders: LocatedFolder[]): Promise<string[]> {
  const withdrawn = approved.filter((root) => !folders.some(({ chemin }) => chemin === root))
  if (folders.every(({ isHere }) => isHere)) return withdrawn
  const located = await locateFolders(withdrawn)
  return withdrawn.filter((_root, index) => located[index]!.isHere)
}
