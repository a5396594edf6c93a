/*
 * Keeps office documents on show: it starts one session a project and file, gives each demand a
 * lease on it, and ends it when the last lease goes. A demand passes the path guard, joins or
 * opens a session, then waits for its address; a panel that has asked for something else meanwhile
 * gets nothing. Sessions report back when they move to a new process or can't go on, and these
 * reports become notices to the listeners. Leases, panels and sessions live in memory and belong
 * to one call of the factory.
 */
import { existsSync } from "node:fs"
import { stat } from "node:fs/promises"
import type {
  PreviewFailureNotice,
  PreviewLease,
  PreviewRenewalNotice,
  PreviewStart,
} from "#common/desktop/orvelDesktop.ts"
import type { PathGuard } from "../access/projectAccess.ts"
import { sousRacine } from "../realPath.ts"
import { type Delais, DELAIS } from "./delais.ts"
import { createNotices } from "./notices.ts"
import { createOfficeTool } from "./officeTool.ts"
import { ouvrirSession, type PreviewedDocument, type PreviewSession } from "./previewSession.ts"

/**
 * Unchecked input: the session opens the path that the guard answers, not the one given here.
 */
export interface PreviewDemand {
  projectId: unknown
  filePath: unknown
  /** The panel that asks: it shows one preview at a time. */
  panneau: unknown
}

/** Live previews of office documents, each held by the leases of those who show it. */
export interface LivePreviews {
  demarrer(demand: PreviewDemand): Promise<PreviewStart>
  liberer(bail: unknown): void
  /** Ends a project's previews of what lies under a folder whose approval is withdrawn. */
  eteindreSous(projectId: string, racine: string, raison: string): void
  /**
   * With true, processes are forced to end at once instead of after the usual delay.
   */
  arreterTout(immediat: boolean): void
  /** Whether a frame may load that address. */
  estUrlApercuActive(url: string): boolean
  signalerRefusDeCadre(url: string, raison?: string): void
  surPanne(listener: (notice: PreviewFailureNotice) => void): () => void
  surRenouvellement(listener: (notice: PreviewRenewalNotice) => void): () => void
  sessionsVivantes(): (PreviewedDocument & { url: string; baux: number })[]
}

export interface PreviewSurroundings {
  exigerCheminAutorise: PathGuard
  resolveOfficecli(): string | null
  delais?: Delais
}

/** What a panel asked last, and what it shows. */
interface Panel {
  /**
   * Compared after the wait: a demand whose rank is no longer here has been overtaken.
   */
  rang: number
  bail: PreviewLease | null
}

export function createLivePreviews(surroundings: PreviewSurroundings): LivePreviews {
  const { exigerCheminAutorise, resolveOfficecli, delais = DELAIS } = surroundings
  const outil = createOfficeTool(delais)
  const pannes = createNotices<PreviewFailureNotice>()
  const renouvellements = createNotices<PreviewRenewalNotice>()
  /** One a project and file: a folder withdrawn from a project leaves the previews of another alone. */
  const sessions = new Map<string, PreviewSession>()
  const panneaux = new Map<unknown, Panel>()
  let compteur = 0

  function resoudreBinaire(): string {
    const binaire = resolveOfficecli()
    if (binaire && existsSync(binaire)) return binaire
    throw new Error("OfficeCLI est introuvable sur ce poste : l’aperçu vivant est indisponible")
  }

  function rejoindre(document: PreviewedDocument): PreviewSession {
    const binaire = resoudreBinaire()
    const running = sessions.get(keyOf(document))
    if (running) return running
    // The callbacks may name the session before it is assigned, because they run only after the
    // session's first wait.
    const session = ouvrirSession(document, {
      binaire,
      outil,
      delais,
      surRenouvellement: () => renouvellements.signaler(describe(session)),
      surArret: (raison) => eteindre(session, raison),
    })
    sessions.set(keyOf(document), session)
    return session
  }

  /** With a reason, those who show it are told. */
  function eteindre(session: PreviewSession, raison: string | null): void {
    // Forgotten before anyone is told: a listener then finds the address inactive. The leases stay
    // in the session, so the notice can still name them.
    sessions.delete(keyOf(session))
    session.arreter(raison)
    if (raison !== null) pannes.signaler({ ...describe(session), raison })
  }

  function liberer(bail: unknown): void {
    for (const session of sessions.values()) {
      // A lease is in one session at most, and deleting one that isn't held answers false: null,
      // an unknown value or a second release changes nothing.
      if (session.baux.delete(bail as PreviewLease) && session.baux.size === 0) eteindre(session, null)
    }
  }

  function panelNamed(name: unknown): Panel {
    // Without a name the panel isn't kept, so nothing can overtake such a demand and it replaces
    // nothing.
    const panel = panneaux.get(name) ?? { rang: 0, bail: null }
    if (name) panneaux.set(name, panel)
    return panel
  }

  return {
    async demarrer({ projectId, filePath, panneau }) {
      // Looked at first: from the guard's answer to the session nothing may wait, or a folder withdrawn meanwhile would
      // leave its preview behind.
      const isFile = await stat(String(filePath)).then(
        (found) => found.isFile(),
        () => false,
      )
      const fichier = await exigerCheminAutorise(projectId, filePath)
      if (!isFile) throw new Error("Accès refusé : ce n’est pas un fichier")

      // One count for all panels. If two demands for a panel take 4 and 5, the panel holds 5: when
      // 4 gets its address it sees the difference and releases bail-4.
      compteur += 1
      const rang = compteur
      const bail = `bail-${rang}`
      const panel = panelNamed(panneau)
      panel.rang = rang
      const session = rejoindre({ projectId: String(projectId), fichier })
      // Held before the wait: otherwise another holder's release could end the session while this
      // demand still waits.
      session.baux.add(bail)
      const url = await session.pret()

      if (panel.rang !== rang) {
        liberer(bail)
        return { url: null, bail: null, obsolete: true }
      }
      const previous = panel.bail
      panel.bail = bail
      // Only now, so the panel keeps its old preview until the new one is ready. If both show the
      // same file, the new lease keeps the session alive.
      liberer(previous)
      return { url, bail, obsolete: false }
    },
    liberer,

    eteindreSous(projectId, racine, raison) {
      for (const session of sessions.values()) {
        if (session.projectId === projectId && sousRacine(session.fichier, racine)) eteindre(session, raison)
      }
    },
    arreterTout(immediat) {
      for (const session of sessions.values()) eteindre(session, null)
      if (immediat) outil.forcerDeparts()
    },

    estUrlApercuActive(url) {
      // An address that can't be parsed gives false, which equals no session's address.
      const origin = URL.canParse(url) && new URL(url).origin
      return [...sessions.values()].some((session) => session.disponible && session.url === origin)
    },
    signalerRefusDeCadre(url, raison = "L’aperçu n’a pas pu s’afficher dans le panneau.") {
      // The colon keeps port 4321 from matching 14321. An address without an explicit port matches
      // no session, and the notice then goes out with empty fields.
      const port = URL.canParse(url) && new URL(url).port
      const session = [...sessions.values()].find((candidate) => port && candidate.url.endsWith(`:${port}`))
      const { projectId = "", fichier = "", baux = [] } = session ? describe(session) : {}
      pannes.signaler({ projectId, fichier, url, baux, raison })
    },
    surPanne: pannes.ecouter,
    surRenouvellement: renouvellements.ecouter,
    sessionsVivantes: () =>
      [...sessions.values()].map((session) => ({ ...describe(session), baux: session.baux.size })),
  }
}

function keyOf({ projectId, fichier }: PreviewedDocument): string {
  // A path can't contain a NUL character, so two different pairs never share a key.
  return `${projectId}\0${fichier}`
}

function describe({ projectId, fichier, url, baux }: PreviewSession): PreviewRenewalNotice {
  // A copy of the leases: the notice keeps those of this moment when the session's set changes
  // later.
  return { projectId, fichier, url, baux: [...baux] }
}
