/*
 * Starts the local backend as a child process, waits until it answers as healthy, and stops it. A
 * packaged application clears any orphan, settles the port, checks the script and then spawns it;
 * from the sources, it only accepts a backend already answering on the preferred port. The
 * functions share four variables held by `createLauncher`: the port, the child, and two flags by
 * which the exit handler tells a failed start, a requested stop and a fall apart. The pid file
 * outlives the process, so that the next run can find a backend left behind.
 */
import { spawn, type ChildProcess } from "node:child_process"
import { existsSync } from "node:fs"
import { dirname, join } from "node:path"
import { setTimeout as wait } from "node:timers/promises"
import type { DesktopApplication } from "#runtime/desktopRuntime.ts"
import { noter } from "../crash-recorder/blackBox.ts"
import { errorMessage } from "../errorMessage.ts"
import type { ReferenceReader } from "../reference-reader/index.ts"
import { waitForServer } from "./health.ts"
import type { Journal } from "./journal.ts"
import { estVivant, faucherOrphelin, noterPid, oublierPidSiMort } from "./pidTrace.ts"
import { choisirPort, portOccupe } from "./ports.ts"

const START_LIMIT = 20_000
/**
 * With 3000 preferred, 3001 to 3020 are tried.
 */
const FALLBACK_PORTS = 20
/** What the backend writes to its error stream when it cannot start. */
const FATAL = /EADDRINUSE|EACCES|Failed to start server|Cannot find module/

export interface LauncherSurroundings {
  application: DesktopApplication
  journal: Journal
  preferredPort: number
  referenceReader: Pick<ReferenceReader, "startReferenceBridge">
  /** Looks around the machine while the port is being settled, then answers the environment for that port. */
  prepareEnvironment(): Promise<(port: number) => NodeJS.ProcessEnv>
}

export interface Launcher {
  /** Resolves with the port on which the backend answers. Its errors are written for the user. */
  startBackend(): Promise<number>
  /** Synchronous, for the end of the process; `brutal` leaves the backend no time to finish. */
  stopBackend(brutal?: boolean): void
  /** Read it at each use: the start may move it. */
  readonly BACKEND_PORT: number
}

export function createLauncher(surroundings: LauncherSurroundings): Launcher {
  const { application, journal, preferredPort, referenceReader } = surroundings
  const { log } = journal
  const pidFile = () => join(application.folder("userData"), "backend.pid")

  let port = preferredPort
  // Set from the spawn on, before the backend is ready, so that a stop during the start has
  // something to kill.
  let child: ChildProcess | null = null
  // Decides what an exit means: before it is true, the start fails; afterwards, the exit is a fall
  // unless a stop was requested.
  let ready = false
  let stopRequested = false

  async function startBackend(): Promise<number> {
    ready = false
    stopRequested = false
    if (!isPort(preferredPort)) {
      throw new Error("Le port demandé par ORVEL_BRISAL_PORT n’est pas un numéro de port valide.")
    }
    // Not awaited yet: the preparation runs while the orphan and the port are dealt with. Null
    // also marks a run from the sources.
    const environment = application.packaged ? surroundings.prepareEnvironment() : null
    await startReferenceReader()
    // Must come before the port is probed: an orphan still holding the preferred port would push
    // this run to a fallback for nothing.
    await faucherOrphelin({ cheminPid: pidFile(), log: (text) => log("info", text) })
    const taken = await portOccupe(preferredPort)
    if (!environment) return findDevelopmentBackend(taken)
    if (taken) port = await chooseFallbackPort()

    const script = join(application.folder("resources"), "api-standalone", "apps", "api", "server.js")
    if (!existsSync(script)) {
      throw new Error(
        `Serveur embarqué introuvable : ${script}. L’installation est incomplète : il manque le dossier de ressources api-standalone.`,
      )
    }
    log("info", `journal : ${journal.ouEstLeJournal() ?? "(indisponible)"}`)
    log("info", `démarrage du serveur embarqué : ${script}`)
    // Only now is the port final, and the environment is made for it.
    const env = (await environment)(port)
    // A stop requested during the steps above found no child to kill; without this check the
    // backend would start after it.
    if (stopRequested) throw new Error("L’application se ferme.")
    await launch(script, env)
    log("info", `backend prêt sur http://127.0.0.1:${port}`)
    return port
  }

  async function startReferenceReader(): Promise<void> {
    try {
      await referenceReader.startReferenceBridge()
    } catch (error) {
      // A start goes on without the page reader.
      log("warn", `lecteur de pages indisponible : ${errorMessage(error)}`)
    }
  }

  /** From the sources, the backend is started by hand. */
  async function findDevelopmentBackend(taken: boolean): Promise<number> {
    if (!taken) {
      throw new Error(
        `Backend local absent sur :${preferredPort}. En dev, lancez le backend apps/api à la main (le serveur embarqué n'existe qu'en build packagé).`,
      )
    }
    // Taken only means that something accepts connections; this asks whether it also serves.
    if (!(await answersHealthy(preferredPort))) {
      throw new Error(
        `Le port ${preferredPort} est occupé par un programme qui ne répond pas. Libérez-le avant de relancer.`,
      )
    }
    log("info", `backend déjà présent sur ${preferredPort} — réutilisé (dev)`)
    return preferredPort
  }

  /** Healthy or not, what holds the preferred port is not the backend of this run. */
  async function chooseFallbackPort(): Promise<number> {
    // Both questions are asked at once to save time. The health answer changes only the wording of
    // the log, never the choice.
    const [healthy, fallback] = await Promise.all([
      answersHealthy(preferredPort),
      choisirPort({ prefere: preferredPort + 1, essais: FALLBACK_PORTS }),
    ])
    if (fallback === 0) {
      throw new Error(
        `Les ports ${preferredPort} à ${preferredPort + FALLBACK_PORTS} sont tous utilisés par d'autres programmes. Orvel ne peut pas démarrer son serveur local tant qu'aucun n'est libéré.`,
      )
    }
    const silent = healthy ? "" : " (muet)"
    log("info", `port ${preferredPort} tenu par un autre programme${silent} — repli sur ${fallback}`)
    return fallback
  }

  /** Resolves once the new backend is ready; fails at once when it ends before. */
  async function launch(script: string, env: NodeJS.ProcessEnv): Promise<void> {
    const backend = spawn(process.execPath, [script], {
      cwd: dirname(script),
      env,
      stdio: ["ignore", "pipe", "pipe"],
      windowsHide: true,
    })
    child = backend
    // There is no pid when the program could not be spawned; the `error` event then reports it.
    if (backend.pid) recordPid(backend.pid)
    const waiting = new AbortController()
    try {
      await Promise.race([waitForServer(port, START_LIMIT, waiting.signal), failureToStart(backend)])
      ready = true
    } finally {
      // When the backend ends first, this stops the health polling, which would otherwise go on
      // until `START_LIMIT`.
      waiting.abort()
    }
  }

  function recordPid(pid: number): void {
    try {
      noterPid(pidFile(), pid)
    } catch (error) {
      // An unwritten trace doesn't prevent the start; the next run merely has no number by which
      // to find this backend.
      log("error", `impossible d'écrire ${pidFile()} : ${errorMessage(error)}`)
    }
  }

  /** Watches the backend for its whole life; rejects if it ends while the start is waiting for it. */
  function failureToStart(backend: ChildProcess): Promise<never> {
    let cause = ""
    backend.stdout!.setEncoding("utf8").on("data", (text: string) => log("info", "[sortie]", text.trim()))
    backend.stderr!.setEncoding("utf8").on("data", (text: string) => {
      log("error", "[erreur]", text.trim())
      if (FATAL.test(text)) cause = text.trim()
    })
    // `close` follows the end of both streams, possibly after `exit`. It is listened for from the
    // start so that it cannot be missed.
    const outputEnd = new Promise((resolve) => backend.once("close", resolve))

    return new Promise((_resolve, reject) => {
      backend.on("error", (error) => {
        // With a pid the process did start, and its end is left to the `exit` handler.
        if (backend.pid) return
        child = null
        reject(new Error(`Le serveur local de Orvel n’a pas pu être lancé : ${error.message}`))
      })
      backend.once("exit", async (code, signal) => {
        log("info", `backend arrêté (code ${code ?? signal})`)
        if (ready && !stopRequested) {
          noter(application.folder("userData"), { quoi: "serveur", raison: signal ?? "arret", code })
        }
        // A stop may have cleared it already, or a later start replaced it; a newer child must not
        // be forgotten here.
        if (child === backend) child = null
        // Erases the trace only if the number in it is dead, so the trace of a newer, living
        // backend stays.
        oublierPidSiMort(pidFile())
        if (ready) return
        // Its last words may still be on their way.
        await Promise.race([outputEnd, wait(500)])
        // The rest of the text, such as a stack, stays in the log: "Error: listen EADDRINUSE\n at
        // net.js" gives only its first line.
        const reason = cause ? ` Cause : ${cause.split("\n", 1)[0]}` : ""
        reject(
          new Error(`Le serveur local de Orvel s'est arrêté au démarrage (code ${code ?? signal}).${reason}`),
        )
      })
    })
  }

  function stopBackend(brutal = false): void {
    stopRequested = true
    const stopped = child
    child = null
    if (stopped) {
      log("info", "arrêt du backend local…")
      stopped.kill(brutal ? "SIGKILL" : "SIGTERM")
    }
    // The signal has only been sent, so a backend still alive keeps its trace: the exit handler
    // erases it, or the next run uses it if this process ends first.
    if (!stopped?.pid || !estVivant(stopped.pid)) oublierPidSiMort(pidFile())
  }

  return {
    startBackend,
    stopBackend,
    // A getter, because a fallback reassigns `port`; a plain property would keep the preferred
    // one.
    get BACKEND_PORT() {
      return port
    },
  }
}

/**
 * The limit is checked only between tries, and one try may last 2 s, so a frozen program takes
 * about 2 s to be refused, not 1.5.
 */
async function answersHealthy(port: number): Promise<boolean> {
  return waitForServer(port, 1_500).then(
    () => true,
    () => false,
  )
}

function isPort(port: number): boolean {
  return Number.isInteger(port) && port > 0 && port <= 65_535
}
