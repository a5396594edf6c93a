/*
 * Turns a drag over a box into handlers and a flag that tells whether files hover over it. On a
 * drop, the first folder found is set as the working folder and ends the matter; without a folder,
 * the files go to `attachFiles`, which hands their paths to the taker.
 */
import i18next from "i18next"
import { useState, type DragEvent } from "react"
import { setWorkingFolders } from "#interface/foundation/conversations/workingFolders.ts"
import { showInfo, showSuccess } from "#interface/foundation/links/showError.ts"
import { attachFiles, diskPathOf, type FileTaker } from "./attachFiles.ts"

/** Takes the files dropped on a box. A folder becomes the one the assistant works in. */
export function useFileDrop(taker: FileTaker) {
  const [isFileDragging, setDragging] = useState(false)
  /** A text that the user moves is left to the field. */
  const heed = (event: DragEvent) => {
    // False leaves the event to the browser. For files, the default must be prevented while they
    // hover, or no drop would follow.
    if (!event.dataTransfer.types.includes("Files")) return false
    event.preventDefault()
    event.stopPropagation()
    return true
  }
  const onDragOver = (event: DragEvent) => {
    if (heed(event)) setDragging(true)
  }
  return {
    isFileDragging,
    dragHandlers: {
      onDragEnter: onDragOver,
      onDragOver,
      onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
        // Moving onto a child of the box also fires this event, so the flag falls only when the
        // pointer enters something outside. `relatedTarget` may be null, which counts as outside.
        if (!currentTarget.contains(relatedTarget as Node | null)) setDragging(false)
      },
      onDrop(event: DragEvent) {
        setDragging(false)
        if (!heed(event)) return
        // Read before anything is awaited, because the browser empties the transfer once the event
        // is over.
        const { items, files } = event.dataTransfer
        const folder = [...items].find((item) => item.webkitGetAsEntry()?.isDirectory)?.getAsFile()
        if (folder) return void workIn(folder)
        void attachFiles([...files], taker, i18next.t("conversation.workspace.dragFailed"))
      },
    },
  }
}

async function workIn(folder: File): Promise<void> {
  // Only a path on the disk will do here: a folder is never uploaded, and without a path the user
  // gets the notice below.
  const path = await diskPathOf(folder)
  if (!path)
    return showInfo(
      "Pour donner un dossier à l'assistant, choisissez-le dans Réglages › Application (le glisser-déposer de dossiers n'est disponible que dans l'application desktop).",
    )
  setWorkingFolders([path])
  return showSuccess(`Dossier de travail défini : ${path}`)
}
