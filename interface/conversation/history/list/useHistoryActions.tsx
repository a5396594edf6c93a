/*
 * Offers renaming, pinning and deleting to the list, and reports how each went. Deleting asks for
 * confirmation first, then goes through `removeAll`, which the single and the batch deletion
 * share. Renaming only records the conversation; the dialog appears through `windows`, which also
 * carries the message holder and so must be rendered for any message to be seen.
 */
import { message } from "antd"
import { useState, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import { useMatch, useNavigate } from "react-router"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { confirmDialog } from "#interface/foundation/kit/confirmation/confirmDialog.tsx"
import { removeConversations, togglePin } from "../conversationChanges.ts"
import { RenameDialog } from "./RenameDialog.tsx"
import { stopBeside } from "./useListKeys.ts"

/** What the user does with the conversations of the list, and is told of it; `windows` is drawn once, beside the list. */
export function useHistoryActions() {
  const { t } = useTranslation()
  const [messages, messageHolder] = message.useMessage()
  const [edited, setEdited] = useState<LocalConversation>()
  // Undefined on any route other than a conversation's, in which case a deletion never navigates.
  const shown = useMatch("/conversation/:id")?.params.id
  const navigate = useNavigate()

  // Answers how many were really removed. With none, the error has already been shown here, so
  // callers only have to leave out their success message. If the conversation on screen is among
  // those removed, its page is left for the home page.
  const removeAll = async (ids: readonly string[]) => {
    const removed = await removeConversations(ids)
    if (removed.length === 0) void messages.error(t("conversation.history.deleteFailed"))
    if (shown !== undefined && removed.includes(shown)) void navigate("/")
    return removed.length
  }
  const confirm = (titre: string, texte: string) =>
    confirmDialog({
      titre,
      texte,
      verbe: t("conversation.history.confirmDelete"),
      refus: t("conversation.history.cancelDelete"),
    })

  const windows: ReactNode = (
    <>
      {messageHolder}
      {edited && (
        <RenameDialog
          conversation={edited}
          close={() => setEdited(undefined)}
          renamed={() => {
            setEdited(undefined)
            void messages.success(t("conversation.history.renameSuccess"))
          }}
        />
      )}
    </>
  )

  return {
    windows,
    rename: setEdited,
    async pin(conversation: LocalConversation) {
      if (!(await togglePin(conversation))) void messages.error(t("conversation.history.pinFailed"))
    },
    async delete({ id }: LocalConversation) {
      const title = t("conversation.history.deleteTitle")
      if (!(await confirm(title, t("conversation.history.deleteConfirm")))) return
      // Looked up before the deletion, since the neighbour is found from the row's own place in
      // the document, which is gone afterwards.
      const next = stopBeside(id)
      if ((await removeAll([id])) === 0) return
      // The focused row disappears with its conversation; moving the focus to its neighbour lets
      // the keyboard carry on from there.
      next?.focus({ preventScroll: true })
      void messages.success(t("conversation.history.deleteSuccess"))
    },
    /** Answers whether the user went through with it. */
    async deleteAll(ids: readonly string[]): Promise<boolean> {
      const count = ids.length
      if (count === 0) {
        void messages.warning(t("conversation.history.batchNoSelection"))
        return false
      }
      const title = t("conversation.history.batchDelete")
      if (!(await confirm(title, t("conversation.history.batchDeleteConfirm", { count })))) return false
      // The count announced is that of the conversations removed, which can be lower than the
      // `count` in the question.
      const removed = await removeAll(ids)
      if (removed > 0) void messages.success(t("conversation.history.batchDeleteSuccess", { count: removed }))
      return true
    },
  }
}
