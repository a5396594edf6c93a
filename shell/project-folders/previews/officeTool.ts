import { type ChildProcess, spawn } from "node:child_process"
import { setTimeout as wait } from "node:timers/promises"
import { errorMessage } from "#shell/errorMessage.ts"
import type { Delais } from "./delais.ts"
import { endTogether } from "./endTogether.ts"

export interface ToolLaunch {
  binaire: string
  fichier: string
  port: number
}

/** One process of the office-document tool, which serves one file. */
export interface ToolProcess {
  readonly fichier: string
  /** Resolves once its server listens. */
  readonly pret: Promise<void>
  /** Resolves once it has ended, with its exit code: null after a signal. */
  readonly fin: Promise<number | null>
  /** Asks it to end, then forces it to. */
  arreter(): void
}

export interface OfficeTool {
  lancer(launch: ToolLaunch): ToolProcess
  /** The tool refuses a file that another of its processes still watches: resolves once those told to end have left. */
  attendreDeparts(fichier: string): Promise<void>
  /** Forces those told to end to do so at once. */
  forcerDeparts(): void
}

export function createOfficeTool(delais: Delais): OfficeTool {
  const { ARRET_MS } = delais
  const leaving = new Map<ToolProcess, ChildProcess>()

  return {
    lancer(launch) {
      const child = startWatch(launch)
      endTogether(child)
      const tool: ToolProcess = {
        fichier: launch.fichier,
        pret: becomeReady(child, delais),
        fin: new Promise((resolve) => {
          child.once("exit", resolve)
          child.on("error", () => !child.pid && resolve(null))
        }),
        arreter() {
          leaving.set(tool, child)
          void tool.fin.then(() => leaving.delete(tool))
          child.kill()
          setTimeout(() => child.kill("SIGKILL"), ARRET_MS).unref()
        },
      }
      return tool
    },
    async attendreDeparts(fichier) {
      const departures = [...leaving.keys()].filter((tool) => tool.fichier === fichier).map(({ fin }) => fin)
      if (departures.length === 0) return
      await Promise.race([Promise.all(departures), wait(ARRET_MS + 500, undefined, { ref: false })])
    },
    forcerDeparts() {
      for (const child of leaving.values()) child.kill("SIGKILL")
    },
  }
}

function startWatch({ binaire, fichier, port }: ToolLaunch): ChildProcess {
  try {
    return spawn(binaire, ["watch", fichier, "--port", String(port)], {
      // It changes only with the application.
      env: { ...process.env, OFFICECLI_SKIP_UPDATE: "1", OFFICECLI_NO_AUTO_INSTALL: "1" },
      stdio: ["ignore", "pipe", "pipe"],
      windowsHide: true,
    })
  } catch (error) {
    throw unusable(error)
  }
}

function unusable(error: unknown): Error {
  return new Error(`OfficeCLI introuvable ou illisible : ${errorMessage(error)}`)
}

const READY = /Watch:\s*http/i
/** More than its last words need. */
const KEPT_OUTPUT = 10_000

function becomeReady(child: ChildProcess, { DEMARRAGE_MS }: Delais): Promise<void> {
  return new Promise((resolve, reject) => {
    let said = ""
    const listen = (text: string) => {
      said = (said + text).slice(-KEPT_OUTPUT)
    }
    // Read to the end of its life: a full pipe would stop it.
    child.stderr!.setEncoding("utf8").on("data", listen)
    child.stdout!.setEncoding("utf8").on("data", (text: string) => {
      listen(text)
      if (READY.test(said)) resolve()
    })
    child.once("error", (error) => reject(unusable(error)))
    child.once("close", (code) => {
      const detail = said.trim().split("\n").at(-1)!.trim() || "aucun détail"
      reject(new Error(`L’aperçu s’est arrêté (code ${code}) : ${detail}`))
    })
    setTimeout(() => {
      reject(new Error(`L’aperçu n’a pas démarré en ${DEMARRAGE_MS / 1000} s`))
    }, DEMARRAGE_MS).unref()
  })
}
