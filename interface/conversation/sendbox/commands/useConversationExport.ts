/*
 * Runs the export in two steps: opening fetches the conversation's details, and choosing the
 * single entry copies the transcript and closes the menu. The fetched details double as the open
 * flag, so there is no menu until they arrive. Each failure is logged and shown to the user.
 */
import { useState } from "react"
import { useTranslation } from "react-i18next"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { copyText } from "#interface/foundation/clipboard/copyText.ts"
import { showError, showSuccess } from "#interface/foundation/links/showError.ts"
import { messagesOf } from "../../messages/conversationMessages.ts"
import { conversationTranscript, type ExportedConversation } from "./conversationTranscript.ts"
import { useMenuKeys } from "./useMenuKeys.ts"

/** The menu that copies the whole conversation; `menu` is absent while it is closed. */
export function useConversationExport(conversationId: string) {
  const { t } = useTranslation()
  const [exported, setExported] = useState<ExportedConversation>()

  async function openExportFlow(): Promise<void> {
    try {
      // An answer without a conversation and a failed call are told apart by their messages;
      // neither opens the menu.
      const known = await conversation.get.invoke({ id: conversationId })
      if (known) setExported(known)
      else void showError(t("messages.export.unavailable"))
    } catch (error) {
      console.error("[useConversationExport] Failed to open export flow:", error)
      void showError(t("messages.export.prepareFailed"))
    }
  }

  async function copy(): Promise<void> {
    if (!exported) return
    try {
      // The messages are read at this moment, so those that came after the menu opened are
      // included.
      await copyText(conversationTranscript(exported, messagesOf(conversationId).get(), t, new Date()))
      // Reached only once the copy has succeeded; after a failure the menu stays open for another
      // try.
      setExported(undefined)
      void showSuccess(t("messages.export.copySuccess"))
    } catch (error) {
      console.error("[useConversationExport] Failed to copy export:", error)
      void showError(t("messages.export.copyFailed"))
    }
  }

  const closeExportFlow = () => setExported(undefined)
  const select = () => void copy()
  // With a single entry the arrows stay on it: (0 + 1) % 1 is 0.
  const keys = useMenuKeys({ count: 1, state: "", select, close: closeExportFlow })
  const menu = exported && {
    ...keys,
    select,
    title: t("messages.export.menuTitle"),
    hint: t("messages.export.menuHint"),
    items: [
      {
        key: "copy",
        label: t("messages.export.copyLabel"),
        description: t("messages.export.copyDescription"),
      },
    ],
  }
  return { menu, openExportFlow, closeExportFlow }
}
