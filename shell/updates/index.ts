import type { UpdateState } from "#common/desktop/orvelDesktop.ts"
import type { DesktopRuntime, DesktopWindow } from "#runtime/desktopRuntime.ts"

/** Keeps the application up to date. */
export interface Updates {
  /** Before any window opens: a page that asks early gets an answer. */
  enregistrerPontMiseAJour(): void
  /** Called once, with the parent of the dialogs. */
  initAutoUpdater(fenetre: DesktopWindow): void
}

/** Without an update engine: pages are told why nothing will be updated. */
export function createUpdates({ application, channels }: DesktopRuntime): Updates {
  let raison: UpdateState["raison"] = application.packaged ? "non-arme" : "non-empaquete"

  const etat = (): UpdateState => ({
    phase: "indisponible",
    raison,
    versionInstallee: application.version,
    versionDisponible: null,
    pourcentage: null,
    obligatoire: false,
    erreur: null,
    verifieLe: null,
  })

  return {
    enregistrerPontMiseAJour() {
      channels.handle("orvel:maj:etat", etat)
      channels.handle("orvel:maj:rechercher", etat)
      channels.handle("orvel:maj:installer", () => ({ ok: false, raison: "indisponible", etat: etat() }))
    },
    initAutoUpdater() {
      if (application.packaged) raison = "moteur-absent"
    },
  }
}
