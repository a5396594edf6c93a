import { join } from "node:path"
import type { DesktopRuntime, DesktopWindow } from "#runtime/desktopRuntime.ts"
import { createProjectAccess } from "./access/projectAccess.ts"
import { createApprovedRoots } from "./approval/approvedRoots.ts"
import { createApprovedRootsFile } from "./approval/approvedRootsFile.ts"
import { brancherIpc } from "./delivery/deliveryChannel.ts"
import { createSelectionTokens } from "./delivery/selectionTokens.ts"
import { enregistrerCanaux } from "./folderChannels.ts"
import { createLivePreviews } from "./previews/livePreviews.ts"

/** What the service receives from the desktop process; none of it ever comes from a page. */
export interface ProjectFoldersSurroundings {
  runtime: DesktopRuntime
  /** Asked at each use, as the three below: the window doesn't exist yet, and the backend may change port. */
  mainWindow(): DesktopWindow | null
  backendAddress(): string
  shellSecret: string
  resolveOfficecli(): string | null
  /** `ORVEL_APERCU_ETAT` may name another file for the approvals. */
  environment?: NodeJS.ProcessEnv
}

/** The folders that the user approved for each project, the live previews of their documents, and deliveries into them. */
export interface ProjectFolders {
  /** The channels `orvel:apercu:*`. */
  enregistrerCanaux(): void
  /** The channel `orvel:livraison:livrer`. */
  brancherIpc(): void
  estUrlApercuActive(address: string): boolean
  signalerRefusDeCadre(address: string, reason?: string): void
  /** Ends every preview; at once when nothing can be waited for. */
  arreterTout(immediate: boolean): void
}

export function createProjectFolders({
  runtime,
  mainWindow,
  backendAddress,
  shellSecret,
  resolveOfficecli,
  environment = process.env,
}: ProjectFoldersSurroundings): ProjectFolders {
  const { application, channels, dialogs, protectedStorage, system } = runtime
  const backend = { address: backendAddress, shellSecret }
  const stateFile = () =>
    environment.ORVEL_APERCU_ETAT || join(application.folder("userData"), "apercu-autorisations.bin")

  const approvals = createApprovedRoots({
    file: createApprovedRootsFile(stateFile, protectedStorage),
    dialogs,
    surRevocation: (projectId, racine) => previews.eteindreSous(projectId, racine, "autorisation révoquée"),
  })
  const access = createProjectAccess(backend, approvals)
  const previews = createLivePreviews({
    exigerCheminAutorise: access.exigerCheminAutorise,
    resolveOfficecli,
  })

  return {
    enregistrerCanaux: () => enregistrerCanaux({ channels, system, mainWindow, approvals, access, previews }),
    brancherIpc() {
      const jetons = createSelectionTokens(Date.now)
      brancherIpc(channels, backend, { racinesEffectives: access.racinesEffectives, jetons, now: Date.now })
    },
    estUrlApercuActive: previews.estUrlApercuActive,
    signalerRefusDeCadre: previews.signalerRefusDeCadre,
    arreterTout: previews.arreterTout,
  }
}
