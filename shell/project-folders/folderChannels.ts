/*
 * Connects the pages' channels to the operations on project folders. A request object goes through
 * `fields`, and the values picked from it stay `unknown`, so checking them falls to the operation
 * that receives them. Operations on files also receive `exigerCheminAutorise`, while previews were
 * given it when they were created. Traffic also runs the other way: previews announce failures and
 * renewals to the main window.
 */
import type { ChannelRegistry, DesktopWindow, SystemServices } from "#runtime/desktopRuntime.ts"
import type { ProjectAccess } from "./access/projectAccess.ts"
import type { ApprovedRoots } from "./approval/approvedRoots.ts"
import { deposer } from "./contents/deposer.ts"
import { lireDocument, ouvrirDansApplication } from "./contents/documents.ts"
import { lister } from "./contents/lister.ts"
import type { LivePreviews } from "./previews/livePreviews.ts"

interface ChannelServices {
  channels: ChannelRegistry
  system: SystemServices
  mainWindow(): DesktopWindow | null
  approvals: ApprovedRoots
  access: ProjectAccess
  previews: LivePreviews
}

/**
 * What pages may ask of project folders. Requests are rebuilt field by field, and every path passes the guard again: a
 * page names neither a folder to approve, nor a program, a port or an address.
 */
export function enregistrerCanaux(services: ChannelServices): void {
  const { channels, system, mainWindow, approvals, access, previews } = services
  // Taken off its object and passed on as a plain function, so it must not depend on `this`.
  const { exigerCheminAutorise } = access
  const handle = (action: string, handler: (...values: unknown[]) => unknown) =>
    channels.handle(`orvel:apercu:${action}`, (_window, ...values) => handler(...values))

  handle("autoriser", (projectId) => approvals.selectionnerEtAutoriserRacine(projectId, mainWindow()))
  handle("synchroniser", (projectId, jeton) => access.synchroniser(projectId, jeton))

  handle("lister", (request) => {
    const { projectId, racine, profondeur, depuis } = fields(request)
    return lister({ projectId, racine, profondeur, depuis }, exigerCheminAutorise)
  })
  handle("lireDocument", (request) => {
    const { projectId, filePath } = fields(request)
    return lireDocument({ projectId, filePath }, exigerCheminAutorise)
  })
  handle("ouvrirDansApplication", (request) => {
    const { projectId, filePath } = fields(request)
    return ouvrirDansApplication({ projectId, filePath }, exigerCheminAutorise, system)
  })
  handle("deposer", (request) => {
    const { projectId, dossier, chemins } = fields(request)
    // Anything but an array becomes an empty list, and entries that are no strings are dropped:
    // `["/a", 3]` leaves `["/a"]`.
    const sources = Array.isArray(chemins) ? chemins.filter((path) => typeof path === "string") : []
    return deposer({ projectId, dossier, chemins: sources }, exigerCheminAutorise)
  })

  handle("demarrer", (request) => {
    const { projectId, filePath, panneau } = fields(request)
    return previews.demarrer({ projectId, filePath, panneau })
  })
  handle("liberer", (bail) => previews.liberer(bail))
  // The window is looked up at each notice, since it may not exist yet; without one, the notice is
  // lost.
  previews.surPanne((notice) => mainWindow()?.send("orvel:apercu:panne", notice))
  previews.surRenouvellement((notice) => mainWindow()?.send("orvel:apercu:renouvele", notice))
}

/** Of what is no object, every field is absent: the operations then refuse. */
export function fields(request: unknown): Record<string, unknown> {
  // `Object(null)` and `Object(undefined)` give an empty object, so the destructuring in the
  // handlers doesn't throw on them.
  return Object(request) as Record<string, unknown>
}
