/*
 * Asks for a new name for one conversation and saves it. The field starts with the present name,
 * selected on focus so that typing replaces it. Submitting waits for `renameConversation`, whose
 * answer either hands over to `renamed` or leaves the dialog open with an error. While a save is
 * under way the dialog refuses to close and its buttons are disabled.
 */
import { Input } from "antd"
import { useState, type FormEvent } from "react"
import { useTranslation } from "react-i18next"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { FrameDialog } from "#interface/frame/dialogs/FrameDialog.tsx"
import { renameConversation } from "../conversationChanges.ts"

interface RenameDialogProps {
  conversation: LocalConversation
  close(): void
  renamed(): void
}

export function RenameDialog({ conversation, close, renamed }: RenameDialogProps) {
  const { t } = useTranslation()
  const [name, setName] = useState(conversation.name)
  const [isSaving, setSaving] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  // Spaces around the name are not saved, and a name of spaces alone counts as empty and cannot be
  // submitted.
  const wanted = name.trim()

  async function submit(event: FormEvent) {
    event.preventDefault()
    // The Enter key submits the form too, hence the same conditions here as on the button.
    if (!wanted || isSaving) return
    setSaving(true)
    const isDone = await renameConversation(conversation.id, wanted)
    setSaving(false)
    // Set after each attempt, so an earlier error disappears once a later attempt succeeds.
    setFailed(!isDone)
    if (isDone) renamed()
  }

  return (
    <FrameDialog titre={t("conversation.history.renameTitle")} close={() => isSaving || close()}>
      <form onSubmit={submit}>
        <Input
          allowClear
          aria-label={t("conversation.history.renamePlaceholder")}
          placeholder={t("conversation.history.renamePlaceholder")}
          value={name}
          onChange={({ target }) => setName(target.value)}
          onFocus={({ target }) => target.select()}
        />
        <p role="alert" className="frame-dialog-message">
          {hasFailed && t("conversation.history.renameFailed")}
        </p>
        <div className="frame-dialog-actions">
          <button type="button" className="frame-button" disabled={isSaving} onClick={close}>
            {t("conversation.history.cancelEdit")}
          </button>
          <button type="submit" className="frame-button frame-button-primary" disabled={!wanted || isSaving}>
            {t("conversation.history.saveName")}
          </button>
        </div>
      </form>
    </FrameDialog>
  )
}
