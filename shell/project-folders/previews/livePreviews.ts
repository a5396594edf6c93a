import type {
  PreviewFailureNotice,
  PreviewRenewalNotice,
  PreviewStart,
} from "#common/desktop/orvelDesktop.ts"
import type { PathGuard } from "../access/projectAccess.ts"

export interface PreviewDemand {
  projectId: unknown
  filePath: unknown
  panneau: unknown
}

/** Live previews of office documents, each held by the panels that show it. */
export interface LivePreviews {
  demarrer(demand: PreviewDemand): Promise<PreviewStart>
  liberer(bail: unknown): void
  /** Ends a project's previews of what lies under a folder whose approval is withdrawn. */
  eteindreSous(projectId: string, racine: string, raison: string): void
  arreterTout(immediat: boolean): void
  estUrlApercuActive(url: string): boolean
  signalerRefusDeCadre(url: string, raison?: string): void
  surPanne(listener: (notice: PreviewFailureNotice) => void): () => void
  surRenouvellement(listener: (notice: PreviewRenewalNotice) => void): () => void
}

export interface PreviewSurroundings {
  exigerCheminAutorise: PathGuard
  resolveOfficecli(): string | null
}

/** Without the service, as on a computer that lacks its tool: nothing starts, hence nothing is left to stop or to tell. */
export function createLivePreviews({ exigerCheminAutorise }: PreviewSurroundings): LivePreviews {
  return {
    async demarrer({ projectId, filePath }) {
      await exigerCheminAutorise(projectId, filePath)
      throw new Error("OfficeCLI est introuvable sur ce poste : l’aperçu vivant est indisponible")
    },
    liberer: () => undefined,
    eteindreSous: () => undefined,
    arreterTout: () => undefined,
    estUrlApercuActive: () => false,
    signalerRefusDeCadre: () => undefined,
    surPanne: () => () => undefined,
    surRenouvellement: () => () => undefined,
  }
}
