/*
 * Turns the update engine's events into a single published state, and lets that state decide which
 * requests are accepted. A check reads the minimum version, then asks the engine, whose events
 * lead through `recherche` and `telechargement` to `pret`, with `preparation` in between where a
 * native updater is given. Installation starts from `pret` alone. Handlers, timers and callers
 * share the closure's variables: `changer` writes and publishes the state, `echouer` drops the
 * wait under way before it shows an error.
 */
import type { Clock } from "#mail-bridges/provider.ts"
import type { UpdatePhase, UpdateState } from "#common/desktop/orvelDesktop.ts"
import type { DesktopWindow, NativeDialogs } from "#runtime/desktopRuntime.ts"
import { errorMessage } from "../errorMessage.ts"
import { log, logError } from "./log.ts"
import type { NativeUpdater, UpdateEngine } from "./updateEngine.ts"
import { estObligatoire } from "./versionMinimale.ts"

const PREPARATION_LIMIT = 180_000
const INSTALLATION_LIMIT = 30_000

/** A package has arrived: what the feed says comes too late. */
const ARRIVED: UpdatePhase[] = ["preparation", "pret", "installation"]
/**
 * `telechargement` counts here but not in `ARRIVED`: a new search must not hide a running
 * download, while progress and an up-to-date verdict may still change it.
 */
const UNDER_WAY: UpdatePhase[] = ["telechargement", ...ARRIVED]

export interface PilotSurroundings {
  moteur: UpdateEngine
  /** Only where the system unpacks the packages. */
  natif?: NativeUpdater
  versionInstallee: string
  /**
   * Null leaves the update optional. A rejection ends the check as failed before the engine is
   * asked.
   */
  lireMinimum(): Promise<string | null>
  fenetre: DesktopWindow
  dialogs: Pick<NativeDialogs, "messageBox">
  clock: Clock
  publier(etat: UpdateState): void
}

export interface InstallAnswer {
  ok: boolean
  raison?: string
  etat: UpdateState
}

export interface UpdatePilot {
  etat(): UpdateState
  /** What the timers run. */
  controler(): Promise<void>
  /** What the user asks for: answers the state once it is settled. */
  rechercher(): Promise<UpdateState>
  installer(): InstallAnswer
}

/** Drives the engine and holds the state. Nothing is installed before the user agrees, or quits. */
export function creerPilote(surroundings: PilotSurroundings): UpdatePilot {
  const { moteur, natif, versionInstallee, fenetre, dialogs, clock } = surroundings
  let etat: UpdateState = {
    phase: "inactif",
    versionInstallee,
    versionDisponible: null,
    pourcentage: null,
    obligatoire: false,
    erreur: null,
    verifieLe: null,
  }
  // Kept beside the state: `changer` copies it into each new one, so a fresh value reaches the
  // page with the next change of phase.
  let obligatoire = false
  let check: Promise<void> | null = null
  /** The version whose package the system is unpacking. */
  let unpacking: string | null = null
  let isInstalling = false
  let isAskingToRestart = false
  // Does nothing until a first wait begins, so it can be called without knowing whether one is
  // running.
  let stopWaiting = () => {}

  function changer(changes: Partial<UpdateState>): void {
    // A new object each time: a state answered earlier keeps its values. `obligatoire` comes last
    // so that no caller's change overrides it.
    etat = { ...etat, ...changes, obligatoire }
    // The state is already stored here, so a failed broadcast is logged and the transition still
    // stands.
    try {
      surroundings.publier(etat)
    } catch (error) {
      logError(`[updater] état non diffusé : ${errorMessage(error)}`)
    }
  }

  function echouer(error: unknown): void {
    // Without this, the timer of the abandoned step would fire later and replace this error with
    // its own. Clearing `unpacking` likewise makes a late native `ready` go unheeded.
    stopWaiting()
    unpacking = null
    isInstalling = false
    changer({ phase: "erreur", pourcentage: null, erreur: errorMessage(error) || "Installation impossible" })
  }

  function bornerAttente(limit: number, message: string): void {
    stopWaiting()
    stopWaiting = clock.after(limit, () => echouer(new Error(message)))
  }

  /** One check at a time: whoever asks for another one waits for it too. */
  function controler(): Promise<void> {
    // `pret` isn't excluded: a later check may find that the minimum has risen and that the
    // waiting package is now mandatory.
    if (etat.phase === "preparation" || etat.phase === "installation") return Promise.resolve()
    check ??= checkOnce().finally(() => {
      check = null
    })
    return check
  }

  async function checkOnce(): Promise<void> {
    try {
      // Read before the engine is asked, because the `available` handler needs `obligatoire` to
      // decide whether to warn the user.
      const minimum = await surroundings.lireMinimum()
      obligatoire = estObligatoire(versionInstallee, minimum)
      if (obligatoire)
        log(`[updater] version ${versionInstallee} sous le minimum ${minimum} : mise à jour obligatoire`)
      await moteur.check()
      // Without a verdict, nobody knows whether the application is up to date.
      if (etat.phase === "recherche") changer({ phase: "inactif" })
    } catch (error) {
      tellFailedCheck(error)
    }
  }

  /** What is ready to be installed stays so, whatever happens to the feed. */
  function tellFailedCheck(error: unknown): void {
    logError(`[updater] contrôle impossible : ${errorMessage(error)}`)
    // A ready package stays installable. In other phases, `installation` included, the failure is
    // shown and the wait ends.
    if (etat.phase !== "pret") echouer(error)
  }

  async function rechercher(): Promise<UpdateState> {
    if (UNDER_WAY.includes(etat.phase)) return etat
    changer({ phase: "recherche", erreur: null })
    await controler()
    // Reads the variable again: the engine's events replaced the state while the check was
    // awaited.
    return etat
  }

  function installer(): InstallAnswer {
    // A second request gets the same yes without scheduling a second quit.
    if (isInstalling) return { ok: true, etat }
    if (etat.phase !== "pret") return { ok: false, raison: "pas-pret", etat }
    isInstalling = true
    changer({ phase: "installation", erreur: null })
    bornerAttente(INSTALLATION_LIMIT, "Le redémarrage pour installer la mise à jour n’a pas abouti.")
    // The page gets its answer before its window closes.
    clock.after(0, () => {
      // An error may have cancelled the installation between the answer and this callback;
      // quitting then would contradict the state shown.
      if (!isInstalling) return
      try {
        moteur.quitAndInstall()
      } catch (error) {
        echouer(error)
      }
    })
    return { ok: true, etat }
  }

  // Reached from a download that needs no unpacking, from the native updater, or from a ready
  // package that has become mandatory. It ends the preparation wait, which would otherwise turn a
  // ready package into an error.
  function declarerPret(version: string): void {
    stopWaiting()
    unpacking = null
    changer({ phase: "pret", versionDisponible: version, pourcentage: 100, erreur: null })
    if (obligatoire) void askToRestart()
  }

  const warn = (text: string, detail: string, button: string) =>
    dialogs.messageBox({
      title: "Mise à jour obligatoire",
      text,
      detail,
      buttons: [button],
      cancelIndex: 0,
      parent: fenetre,
    })

  // The answer isn't looked at: the box has one button, so closing it leads to `installer` just as
  // pressing it does. The flag keeps a second `declarerPret` from stacking another box.
  async function askToRestart(): Promise<void> {
    if (isAskingToRestart) return
    isAskingToRestart = true
    try {
      await warn(
        "La nouvelle version de Orvel est prête.",
        "Orvel va redémarrer pour l’installer. Votre travail enregistré est conservé.",
        "Redémarrer maintenant",
      )
      installer()
    } catch (error) {
      echouer(error)
    } finally {
      isAskingToRestart = false
    }
  }

  moteur.on("checking", () => {
    if (!UNDER_WAY.includes(etat.phase)) changer({ phase: "recherche", erreur: null })
  })

  moteur.on("available", (version) => {
    if (etat.phase === "preparation" || etat.phase === "installation") return
    log(`[updater] version ${version} disponible${obligatoire ? " (obligatoire)" : ""}`)
    // With a package ready, the phase stays `pret` even if the feed announces another version, so
    // the user can still install the one that is there.
    const isReady = etat.phase === "pret"
    if (!isReady)
      changer({ phase: "telechargement", versionDisponible: version, pourcentage: 0, erreur: null })
    if (!obligatoire) return
    // It became mandatory after its download: nothing else would ask for the restart.
    if (isReady && version === etat.versionDisponible) return declarerPret(version)
    warn(
      `Une nouvelle version de Orvel (${version}) est obligatoire.`,
      "Elle se télécharge. Orvel vous demandera de redémarrer dès qu’elle sera prête.",
      "OK",
    ).catch(() => {})
  })

  moteur.on("upToDate", () => {
    if (ARRIVED.includes(etat.phase)) return
    const verifieLe = new Date(clock.now()).toISOString()
    changer({ phase: "a-jour", versionDisponible: null, pourcentage: null, erreur: null, verifieLe })
  })

  moteur.on("progress", (percentage) => {
    if (ARRIVED.includes(etat.phase)) return
    // Whole and within bounds for the page: 99.6 gives 100, 104 gives 100, -3 gives 0.
    const pourcentage = Math.min(100, Math.max(0, Math.round(percentage)))
    changer({ phase: "telechargement", pourcentage })
  })

  moteur.on("downloaded", (version) => {
    // A repeated event for the version already ready is dropped; a different version takes its
    // place.
    if (isInstalling || (etat.phase === "pret" && version === etat.versionDisponible)) return
    if (!natif) return declarerPret(version)
    unpacking = version
    changer({ phase: "preparation", versionDisponible: version, pourcentage: null, erreur: null })
    bornerAttente(PREPARATION_LIMIT, "La préparation de la mise à jour n’a pas abouti.")
  })

  moteur.on("error", tellFailedCheck)

  natif?.on("ready", () => {
    // Empty when nothing is being unpacked, for instance after the preparation limit has passed:
    // the signal is then ignored.
    if (unpacking) declarerPret(unpacking)
  })
  natif?.on("error", (error) => {
    logError(`[updater] préparation native impossible : ${errorMessage(error)}`)
    echouer(error)
  })

  return { etat: () => etat, controler, rechercher, installer }
}
