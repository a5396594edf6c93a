import type { PreviewLease } from "#common/desktop/orvelDesktop.ts"
import { errorMessage } from "#shell/errorMessage.ts"
import type { Delais } from "./delais.ts"
import { veiller } from "./fileIdentity.ts"
import type { OfficeTool, ToolProcess } from "./officeTool.ts"
import { portLibre } from "./portLibre.ts"

export interface PreviewedDocument {
  projectId: string
  /** Its real path. */
  fichier: string
}

/** The preview of one file for one project, from its first process to its last: a replaced file takes a new one. */
export interface PreviewSession extends PreviewedDocument {
  readonly baux: Set<PreviewLease>
  /** Where it was last ready to be shown; empty before. */
  readonly url: string
  /** Whether frames may load that address: not while a process starts. */
  readonly disponible: boolean
  /** Resolves with an address that can be shown. */
  pret(): Promise<string>
  /** Those who wait for it hear the reason. */
  arreter(raison: string | null): void
}

export interface SessionSurroundings {
  binaire: string
  outil: OfficeTool
  delais: Delais
  surRenouvellement(): void
  /** It can't go on and is to be stopped. No reason when it was never ready: those who wait for it hear why. */
  surArret(raison: string | null): void
}

export function ouvrirSession(
  { projectId, fichier }: PreviewedDocument,
  { binaire, outil, delais, surRenouvellement, surArret }: SessionSurroundings,
): PreviewSession {
  const end = new AbortController()
  const { signal } = end
  let address = awaitAddress()
  let url = ""
  let disponible = false
  let processus: ToolProcess | null = null

  /** Serves the file that lies at the path now; answers which one it is. */
  async function lancer(): Promise<string> {
    await outil.attendreDeparts(fichier)
    // Known before the tool opens it: one that comes later is then seen as another.
    const servie = await veiller(fichier, null, delais, signal)
    const port = await portLibre()
    signal.throwIfAborted()
    processus = outil.lancer({ binaire, fichier, port })
    await processus.pret
    signal.throwIfAborted()
    // Never « localhost », which may lead to an address where the tool doesn't listen.
    url = `http://127.0.0.1:${port}`
    disponible = true
    address.resolve(url)
    return servie
  }

  /** The tool follows the file that it opened, not the path: another file there needs another process. */
  async function renouveler(servie: string): Promise<string> {
    const ancien = processus!
    const death = ancien.fin.then((code) => {
      throw new Error(`l’aperçu s’est arrêté (code ${code})`)
    })
    await Promise.race([death, veiller(fichier, servie, delais, signal)])
    signal.throwIfAborted()
    disponible = false
    address = awaitAddress()
    ancien.arreter()
    const suivante = await lancer().catch((error: unknown) => {
      throw new Error(`l’aperçu n’a pas pu suivre le fichier remplacé : ${errorMessage(error)}`)
    })
    surRenouvellement()
    return suivante
  }

  async function vivre(): Promise<void> {
    let servie = await lancer()
    while (!signal.aborted) servie = await renouveler(servie)
  }

  vivre().catch((error: Error) => {
    if (signal.aborted) return
    address.reject(error)
    surArret(url ? error.message : null)
  })

  return {
    projectId,
    fichier,
    baux: new Set(),
    get url() {
      return url
    },
    get disponible() {
      return disponible
    },
    pret: () => address.promise,
    arreter(raison) {
      disponible = false
      end.abort()
      processus?.arreter()
      address.reject(new Error(`L’aperçu s’est arrêté (code null) : ${raison ?? "aucun détail"}`))
    },
  }
}

function awaitAddress(): PromiseWithResolvers<string> {
  const address = Promise.withResolvers<string>()
  // Nobody may be waiting for it when it fails.
  address.promise.catch(() => {})
  return address
}
