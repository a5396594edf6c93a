import type { DisplayableFolder, FolderEntry } from "#common/desktop/orvelDesktop.ts"
import { hostedAuthModule } from "../access/hostedAuth.ts"
import type { WorkspaceTreeNode } from "../bridge/channelRecords.ts"
import { desktopApi } from "../bridge/desktopApi.ts"
import { lastSegment } from "./filePaths.ts"

/** Of one level of a folder; each holds up to some thousands of entries. */
const MOST_PAGES = 25

/** The project's approved folders, read again from the service with the user's own rights. */
export async function syncProjectRoots(projectId: string): Promise<DisplayableFolder[]> {
  const folders = desktopApi()?.apercu
  if (!folders?.synchroniser) {
    throw new Error(
      "L’accès natif aux fichiers est indisponible sur ce poste : les dossiers du projet ne peuvent pas être lus.",
    )
  }
  return folders.synchroniser(projectId, await hostedAuthModule.accessTokenOrNull())
}

const opened = new Map<string, Promise<unknown>>()

/**
 * The desktop process opens no file of a project before its folders were read once since the start. Never rejects: a folder
 * that stays closed says why itself.
 */
export async function openProjectFolders(projectId: string): Promise<void> {
  const opening = opened.get(projectId) ?? syncProjectRoots(projectId)
  opened.set(projectId, opening)
  await opening.catch(() => opened.delete(projectId))
}

/** In the order in which the user gave them. */
export async function authorisedRoots(projectId: string): Promise<string[]> {
  const roots = await syncProjectRoots(projectId)
  return roots.filter(({ etat }) => etat === "authorized").map(({ chemin }) => chemin)
}

/** Lets the user choose one more folder for the project; answers it, or null when they gave up. */
export async function selectAndAuthoriseRoot(projectId: string): Promise<string | null> {
  return (await desktopApi()?.apercu?.selectionnerEtAutoriserRacine(projectId)) ?? null
}

/** One level of a folder as a tree of one node; null when nothing may be shown of it. */
export async function listProjectFolder(
  projectId: string | undefined,
  root: string,
  base = "",
): Promise<[WorkspaceTreeNode] | null> {
  const folders = desktopApi()?.apercu
  if (!projectId || !folders?.lister) return null
  const entries: FolderEntry[] = []
  let realRoot = root
  let isWhole = true
  try {
    let from: number | null | undefined
    for (let page = 1; page <= MOST_PAGES && from !== null; page++) {
      const listing = await folders.lister({ projectId, racine: root, profondeur: 1, depuis: from })
      realRoot = listing.racine
      entries.push(...listing.entrees)
      from = listing.suite ?? null
      isWhole &&= listing.complet && (from === null || page < MOST_PAGES)
    }
  } catch (error) {
    if (error instanceof Error && error.message.includes("Accès refusé")) return null
    throw error
  }
  const name = lastSegment(realRoot)
  const message = `${name} : certains éléments n’ont pas pu être parcourus. La liste est incomplète.`
  return [
    {
      ...folderNode(name, realRoot, base || realRoot),
      ...(isWhole ? {} : { lecture: { etat: "partiel", message } }),
      children: entries.map((entry) => entryToTreeNode(entry, realRoot, base)),
    },
  ]
}

function entryToTreeNode(entry: FolderEntry, root: string, base: string): WorkspaceTreeNode {
  const { nom, chemin } = entry
  const folder = root.replace(/[\\/]+$/, "")
  const relativeName = chemin.startsWith(folder) ? chemin.slice(folder.length + 1) : nom
  const relativePath = base ? `${base}/${relativeName}` : relativeName
  if (entry.type !== "dossier")
    return { name: nom, fullPath: chemin, relativePath, isDir: false, isFile: true }
  return {
    ...folderNode(nom, chemin, relativePath),
    children: entry.enfants.map((child) => entryToTreeNode(child, root, base)),
  }
}

function folderNode(name: string, fullPath: string, relativePath: string): WorkspaceTreeNode {
  return { name, fullPath, relativePath, isDir: true, isFile: false, children: [] }
}

/** A folder out of reach, such as one of an unplugged disk, stays in the list and hides none of the others. */
export async function listAuthorisedRoots(projectId: string | undefined): Promise<WorkspaceTreeNode[]> {
  if (!projectId) {
    throw new Error("Les fichiers du projet ne peuvent pas être lus : conversation sans projet identifié.")
  }
  const roots = await authorisedRoots(projectId)
  return Promise.all(
    roots.map(async (root): Promise<WorkspaceTreeNode> => {
      const name = lastSegment(root)
      const listed = await listProjectFolder(projectId, root, root).catch(() => null)
      if (listed) return { ...listed[0], name }
      const message = `${name} : dossier inaccessible. Vérifiez que le disque ou le lecteur réseau est disponible.`
      return { ...folderNode(name, root, root), lecture: { etat: "inaccessible", message } }
    }),
  )
}
