/*
 * Connects the update pilot to the windows, the channels and the clock. `createUpdates` finds the
 * installation and makes it expect a start at once; the channels may be registered before there is
 * a pilot, and then answer that updates are unavailable, and why. `initAutoUpdater` confirms the
 * start, opens the engine, creates the pilot and sets the timers. If one of these steps throws,
 * the channels keep to the unavailable answer.
 */
import type { UpdateState } from "#common/desktop/orvelDesktop.ts"
import { systemClock } from "#mail-bridges/environment.ts"
import type { DesktopRuntime, DesktopWindow } from "#runtime/desktopRuntime.ts"
import { errorMessage } from "../errorMessage.ts"
import { findInstallation } from "./engine/installation.ts"
import { openUpdateEngine, readFeedSettings } from "./engine/openUpdateEngine.ts"
import { log, logError } from "./log.ts"
import { creerPilote, type UpdatePilot } from "./updatePilot.ts"
import { lireMinimum } from "./versionMinimale.ts"

/**
 * Serves both ways: a page asks for the state on it, and new states are sent to the windows under
 * the same name.
 */
const CANAL_ETAT = "orvel:maj:etat"
const FIRST_CHECK_MS = 60_000
const INTERVALLE_MS = 4 * 3600_000

/** Keeps the application up to date. */
export interface Updates {
  /** Before any window opens: a page that asks early gets an answer. */
  enregistrerPontMiseAJour(): void
  /** Called once, with the parent of the dialogs. */
  initAutoUpdater(fenetre: DesktopWindow): void
}

export function createUpdates(
  runtime: DesktopRuntime,
  { clock, openEngine } = { clock: systemClock, openEngine: openUpdateEngine },
): Updates {
  const { application, channels, dialogs } = runtime
  const installation = findInstallation(application.folder("resources"))
  // Comes before any window, so that an exit without `confirmStart` counts as a failed start.
  installation?.expectStart(process)
  let pilote: UpdatePilot | null = null
  let raison: UpdateState["raison"] = application.packaged ? "non-arme" : "non-empaquete"

  // Built at each call, because `raison` changes when the engine can't be opened.
  const unavailable = (): UpdateState => ({
    phase: "indisponible",
    raison,
    versionInstallee: application.version,
    versionDisponible: null,
    pourcentage: null,
    obligatoire: false,
    erreur: null,
    verifieLe: null,
  })

  // The next round is set before the check begins, so a check that is slow or fails doesn't break
  // the rhythm.
  function checkRegularly(pilot: UpdatePilot): void {
    clock.after(INTERVALLE_MS, () => {
      checkRegularly(pilot)
      void pilot.controler()
    })
  }

  return {
    enregistrerPontMiseAJour() {
      // `pilote` is read at each call, so the same handlers serve before and after the pilot
      // exists.
      channels.handle(CANAL_ETAT, () => pilote?.etat() ?? unavailable())
      channels.handle("orvel:maj:rechercher", () => pilote?.rechercher() ?? unavailable())
      channels.handle(
        "orvel:maj:installer",
        () => pilote?.installer() ?? { ok: false, raison: "indisponible", etat: unavailable() },
      )
    },

    initAutoUpdater(fenetre) {
      if (!application.packaged)
        return log("[updater] application non packagée — contrôle des mises à jour ignoré")
      try {
        // Goes first: a version that has opened counts as started even when its feed or engine
        // then fails.
        installation?.confirmStart()
        const feed = readFeedSettings(application)
        const pilot = creerPilote({
          moteur: openEngine(application, feed, installation),
          versionInstallee: application.version,
          // Without a feed, the minimum is null.
          lireMinimum: async () => feed && lireMinimum(feed.address),
          fenetre,
          dialogs,
          clock,
          publier(etat) {
            for (const window of runtime.windows()) window.send(CANAL_ETAT, etat)
          },
        })
        // The two timers both count from now: checks come after one minute, then at four hours,
        // eight hours and so on.
        clock.after(FIRST_CHECK_MS, () => void pilot.controler())
        checkRegularly(pilot)
        // Assigned last, so that a failure above leaves it null and the channels give the reason
        // instead of using a half-made pilot.
        pilote = pilot
        log("[updater] contrôle des mises à jour armé")
      } catch (error) {
        raison = "moteur-absent"
        logError(`[updater] AUCUNE mise à jour possible — ${errorMessage(error)}`)
      }
    },
  }
}
