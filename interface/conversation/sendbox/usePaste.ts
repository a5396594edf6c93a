/*
 * Decides, for each paste heard on the document, whether the browser or this code puts it in the
 * box. Files come first: they are attached and their paths given to `onFilesAdded`, unless they
 * are mere pictures of the pasted text. Plain text is inserted here when it loses its last line
 * break or when the box was not the target.
 */
import i18next from "i18next"
import { useEffect, useEffectEvent, type RefObject } from "react"
import { showError, showWarning } from "#interface/foundation/links/showError.ts"
import { diskPathOf, type FileTaker } from "../attachments/attachFiles.ts"
import { attachPastedFiles, isPicture } from "../attachments/pastedFiles.ts"
import { insertText } from "./insertText.ts"

const PICTURE_REFUSED =
  "Coller une image n’est pas pris en charge : enregistrez-la dans un fichier, puis joignez ce fichier à la discussion."

/** Takes what is pasted into the box, and what is pasted on the page while no field has the focus. */
export function usePaste(
  field: RefObject<HTMLTextAreaElement | null>,
  { conversationId = "", onFilesAdded }: FileTaker,
): void {
  const pasted = useEffectEvent((event: ClipboardEvent) => {
    const { target, clipboardData } = event
    const box = field.current
    if (!box || !clipboardData || box.disabled || (target !== box && isInField(target))) return
    const files = [...clipboardData.files]
    const text = clipboardData.getData("text/plain")
    if (files.length > 0) {
      // Has to happen before `takeFiles` waits for anything, since the browser acts as soon as the
      // event is over.
      event.preventDefault()
      return void takeFiles(files, text, box)
    }
    // Drops one final line break and the blanks after it: "a\n  " becomes "a", and "a\n\n" becomes
    // "a\n".
    const kept = text.replace(/\r?\n[^\S\n]*$/, "")
    // The browser's own way is left alone wherever it does the same.
    if (text === "" || (target === box && (kept === text || isAppleTouchDevice()))) return
    event.preventDefault()
    insertText(box, kept)
  })

  async function takeFiles(files: File[], text: string, box: HTMLTextAreaElement): Promise<void> {
    // One file with a disk path, or one that is no picture, sends the whole paste on to be
    // attached, and its text is then left out.
    try {
      // Cells and paragraphs bring a picture of themselves along.
      if (text && files.every(isPicture) && !(await Promise.all(files.map(diskPathOf))).some(Boolean))
        return insertText(box, text)
      // The outcomes can come together: some paths added, a picture refused and a failure shown
      // for one paste.
      const { paths, hasRefusedPicture, isIncomplete } = await attachPastedFiles(files, conversationId)
      if (paths.length > 0) onFilesAdded(paths)
      if (hasRefusedPicture) void showWarning(PICTURE_REFUSED)
      if (isIncomplete) void showError(i18next.t("common.fileAttach.failed"))
    } catch {
      void showError(i18next.t("common.fileAttach.failed"))
    }
  }

  useEffect(() => {
    document.addEventListener("paste", pasted)
    return () => document.removeEventListener("paste", pasted)
  }, [])
}

/**
 * `closest` climbs the ancestors, so a paste inside a child of an editable element counts as in a
 * field.
 */
function isInField(target: EventTarget | null): boolean {
  return (
    target instanceof Element &&
    target.closest("input, textarea, [contenteditable]:not([contenteditable='false'])") !== null
  )
}

function isAppleTouchDevice(): boolean {
  return /iPhone|iPad|iPod/.test(navigator.userAgent)
}
