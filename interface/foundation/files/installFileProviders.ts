/*
 * Connects bridge channels to the functions that read project files, list folders and find Office
 * files. The folder and scan channels receive a conversation and first look up its project, while
 * the two read channels pass their request straight on. Calls on these channels find their
 * handlers only once `installFileProviders` has run.
 */
import { desktopApi } from "../bridge/desktopApi.ts"
import { ipcBridge } from "../bridge/ipcBridge.ts"
import { projectOfConversation } from "../conversations/localConversations.ts"
import { inventoryOfficeFiles } from "./officeFiles.ts"
import { authorisedRoots, listAuthorisedRoots, listProjectFolder } from "./projectFolders.ts"
import { projectImageDataUrl } from "./projectImages.ts"
import { readProjectText } from "./projectTexts.ts"

/** The channels that read the folders of a project. */
export function installFileProviders(): void {
  installFileReadProviders()
  provideProjectWorkspace()
  installOfficeWatchScan()
}

function installFileReadProviders(): void {
  ipcBridge.fs.getImageBase64.provider(projectImageDataUrl)
  ipcBridge.fs.readFile.provider(readProjectText)
}

function provideProjectWorkspace(): void {
  ipcBridge.conversation.getWorkspace.provider(async ({ conversation_id, path }) => {
    const projectId = projectOfConversation(conversation_id)
    // A null from `listProjectFolder`, as for a refused folder, falls back to the approved roots,
    // just as a missing path does. Without a project, `listAuthorisedRoots` then throws.
    return (path && (await listProjectFolder(projectId, path))) || listAuthorisedRoots(projectId)
  })
}

function installOfficeWatchScan(): void {
  ipcBridge.workspaceOfficeWatch.scan.provider(async ({ conversationId }) => {
    const projectId = projectOfConversation(conversationId)
    // The scan throws rather than answer an empty list, which would read as a project without
    // Office files.
    if (!projectId) throw new Error("Balayage impossible : conversation sans projet identifié")
    const folders = desktopApi()?.apercu
    if (!folders?.lister) throw new Error("Balayage impossible : l’accès natif aux fichiers est indisponible")
    const roots = await authorisedRoots(projectId)
    // One root that is not wholly listed makes this reject, so no partial list goes out.
    return { files: await inventoryOfficeFiles(folders.lister, projectId, roots), projectId }
  })
}
