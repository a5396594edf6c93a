/*
 * Joins the stored draft of a conversation to the page around it: text from the preview panel and
 * the event bus is added to it, and items chosen in the workspace replace or extend its list. The
 * draft store holds the state; this hook keeps none of its own.
 */
import { useEffect } from "react"
import { usePreviewContext } from "#interface/foundation/preview/PreviewProvider.tsx"
import { eventBus, subscribeEventBus, useEventBus } from "#interface/foundation/state/eventBus.ts"
import { distinctPaths } from "../drafts/attachedFiles.ts"
import { addFilesToDraft, changeDraft, draftOf, useOrvelDraft } from "../drafts/draft.ts"
import { mergeSelectedItems, pathOf, type WorkspaceSelectionItem } from "../sendbox/mentions/selectedItems.ts"

/** The message being written, with what the other parts of the page add to it. */
export function useMessageDraft(conversationId: string) {
  const { content, uploadFile, atPath } = useOrvelDraft(conversationId)
  const { setSendBoxHandler } = usePreviewContext()

  // Added text goes on a new line: "b" added to a draft of "a" gives "a\nb", while an empty draft
  // becomes just "b".
  useEffect(() => {
    /** Never over what the user has typed. */
    const addText = (text: string) =>
      changeDraft(conversationId, (before) => ({
        content: before.content === "" ? text : `${before.content}\n${text}`,
      }))
    setSendBoxHandler(addText)
    const stopListening = subscribeEventBus("sendbox.fill", addText)
    return () => {
      setSendBoxHandler(null)
      stopListening()
    }
  }, [setSendBoxHandler, conversationId])

  const setItems = (items: readonly WorkspaceSelectionItem[]) =>
    changeDraft(conversationId, () => ({ atPath: [...items] }))
  useEventBus("orvel.selected.file", setItems, [conversationId])
  // Reads the stored draft when the event comes, not the atPath of the last render, so appends in
  // quick succession build on one another.
  useEventBus(
    "orvel.selected.file.append",
    (items) => setItems(mergeSelectedItems(draftOf(conversationId).atPath, items)),
    [conversationId],
  )

  return {
    content,
    files: uploadFile,
    items: atPath,
    setText: (text: string) => changeDraft(conversationId, () => ({ content: text })),
    setFiles: (paths: string[]) => changeDraft(conversationId, () => ({ uploadFile: paths })),
    addFiles: (paths: string[]) => addFilesToDraft(conversationId, paths),
    /** Told to the workspace too, which shows what is chosen in it. */
    chooseItems(items: readonly WorkspaceSelectionItem[]): void {
      // This hook listens to the same event, and the emitted list lacks the plain strings; the
      // full list is therefore set after it.
      eventBus.emit(
        "orvel.selected.file",
        items.filter((item) => typeof item !== "string"),
      )
      setItems(items)
    },
    /** Empties the draft of its files, and answers them. */
    takeFiles(): string[] {
      // The lists must be read before the draft is emptied. A path that was both attached and
      // chosen is answered once.
      const { uploadFile, atPath } = draftOf(conversationId)
      changeDraft(conversationId, () => ({ uploadFile: [], atPath: [] }))
      eventBus.emit("orvel.selected.file.clear")
      return distinctPaths([...uploadFile, ...atPath.map(pathOf)])
    },
  }
}
