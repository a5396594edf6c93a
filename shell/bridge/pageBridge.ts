import type { DepositResult, OrvelDesktop } from "#common/desktop/orvelDesktop.ts"
import type { BridgePort } from "#runtime/desktopRuntime.ts"

/**
 * Gives the page `orvelDesktop`, and nothing else. It runs inside the page from its source text: whatever it uses must
 * stand inside it. Requests are rebuilt field by field, so that a page passes on no more than it should.
 */
export function pageBridge(port: BridgePort): void {
  const request = (channel: string, ...values: unknown[]) =>
    port.request(channel, ...values) as Promise<never>
  const subscribe =
    <Payload>(event: string) =>
    (listener: (payload: Payload) => void) =>
      port.on(event, (payload) => listener(payload as Payload))

  function readBackendPort(): number | null {
    const prefix = "--orvel-backend-port="
    const argument = port.pageArguments.find((text) => text.startsWith(prefix))
    const value = Number(argument?.slice(prefix.length))
    return Number.isInteger(value) && value >= 1 && value <= 65_535 ? value : null
  }

  const diskPath = (file: File) => port.pathForFile(file).catch(() => null)

  const desktop: OrvelDesktop = {
    isDesktop: true,
    platform: port.platform,
    backendPort: readBackendPort(),

    selectFolder: () => request("orvel:selectFolder"),
    localUser: () => request("orvel:localUser"),
    crPrintPdf: (html) => request("orvel:crPrintPdf", html),
    imprimerPages: (demande) => request("orvel:imprimerPages", demande),
    openFile: (demande) => request("orvel:openFile", demande),
    saveFile: (demande) => request("orvel:saveFile", demande),

    ouvrirFenetre: (demande) => request("orvel:ouvrirFenetre", demande),
    fermerFenetre: (cle) => request("orvel:fermerFenetre", cle),
    montrerFenetre: (cle) => request("orvel:montrerFenetre", cle),
    surFenetreFermee: subscribe("orvel:fenetreFermee"),

    mailSession: (jeton) => request("orvel:mailSession", jeton),
    mailAccounts: () => request("orvel:mailAccounts"),
    mailConnect: (fournisseur) => request("orvel:mailConnect", fournisseur),
    mailDisconnect: (fournisseur) => request("orvel:mailDisconnect", fournisseur),

    livraison: {
      livrer: ({ projectId, deliverableId, jeton, jetonAuth }) =>
        request("orvel:livraison:livrer", {
          projectId,
          deliverableId,
          ...(jeton ? { jeton } : {}),
          jetonAuth,
        }),
    },

    apercu: {
      selectionnerEtAutoriserRacine: (projectId) => request("orvel:apercu:autoriser", projectId),
      synchroniser: (projectId, jeton) => request("orvel:apercu:synchroniser", projectId, jeton),
      lister: ({ projectId, racine, profondeur, depuis }) =>
        request("orvel:apercu:lister", { projectId, racine, profondeur, depuis }),
      lireDocument: ({ projectId, filePath }) =>
        request("orvel:apercu:lireDocument", { projectId, filePath }),
      ouvrirDansApplication: ({ projectId, filePath }) =>
        request("orvel:apercu:ouvrirDansApplication", { projectId, filePath }),
      async deposer({ projectId, dossier, fichiers = [] }) {
        const paths = await Promise.all(fichiers.map(diskPath))
        const chemins = paths.filter((path) => path)
        const result: DepositResult = await request("orvel:apercu:deposer", { projectId, dossier, chemins })
        return { ...result, sansChemin: fichiers.length - chemins.length }
      },
      demarrer: ({ projectId, filePath, panneau }) =>
        request("orvel:apercu:demarrer", { projectId, filePath, panneau }),
      liberer: (bail) => request("orvel:apercu:liberer", bail),
      surPanne: subscribe("orvel:apercu:panne"),
      surRenouvellement: subscribe("orvel:apercu:renouvele"),
    },

    miseAJour: {
      etat: () => request("orvel:maj:etat"),
      rechercher: () => request("orvel:maj:rechercher"),
      installer: () => request("orvel:maj:installer"),
      surEtat: subscribe("orvel:maj:etat"),
    },

    zoom: {
      lire: () => port.readZoomFactor(),
      regler(facteur) {
        const factor = Number(facteur)
        if (Number.isFinite(factor)) port.setZoomFactor(Math.min(1.3, Math.max(0.8, factor)))
        return port.readZoomFactor()
      },
    },
    getPathForFile: diskPath,
  }
  port.expose("orvelDesktop", desktop)
}

/** What the runtime runs in each page, as the body of a function of `port`. */
export const bridgeScript = `(${pageBridge.toString()})(port)`
