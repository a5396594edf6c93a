/*
 * Puts functions of the interface on `window.pageFunctions`, so that a test can call them through
 * `page.evaluate`. The assignment comes last, once the imports have loaded, so a test can wait for
 * that property before its first call.
 */
import { createRoot } from "react-dom/client"
import { BrisalFilePreview } from "#interface/foundation/documents/BrisalFilePreview.tsx"
import {
  listAuthorisedRoots,
  selectAndAuthoriseRoot,
  syncProjectRoots,
} from "#interface/foundation/files/projectFolders.ts"
import { readProjectFile } from "#interface/foundation/files/readProjectFile.ts"

declare global {
  interface Window {
    pageFunctions: typeof pageFunctions
  }
}

/** What the pages do with project folders and no screen offers yet, for tests to call inside a window. */
const pageFunctions = {
  listAuthorisedRoots,
  selectAndAuthoriseRoot,
  syncProjectRoots,

  async showProjectFile(projectId: string, filePath: string): Promise<void> {
    const { octets, nom } = await readProjectFile({ projectId, filePath }, { max: Infinity, tropLourd: "" })
    const place = document.body.appendChild(document.createElement("div"))
    place.id = "project-file"
    // `render` returns before React has drawn, so a caller must still wait for the content after
    // this promise resolves.
    createRoot(place).render(<BrisalFilePreview blob={new Blob([octets as BlobPart])} fileName={nom} />)
  },
}

window.pageFunctions = pageFunctions
