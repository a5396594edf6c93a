/*
 * Shows the field for a first message and opens a conversation with it. Text and files live in a
 * shared draft, while the execution mode and the busy flag are local to the page. Sending takes a
 * copy of the draft, empties it and waits for the conversation's id; with an id the page navigates
 * there, without one the copy goes back to the draft. Files from the chooser and from the message
 * surface pass through the same taker.
 */
import { ArrowUp, MessageCircle, Plus } from "lucide-react"
import { useEffect, useRef, useState } from "react"
import { useTranslation } from "react-i18next"
import { useNavigate } from "react-router"
import { DEFAULT_EXECUTION_MODE, type ExecutionMode } from "#common/conversation/executionModes.ts"
import { useLayout } from "#interface/frame/layout/LayoutContext.ts"
import { AttachedFiles } from "../attachments/AttachedFiles.tsx"
import type { FileTaker } from "../attachments/attachFiles.ts"
import { useFileChooser } from "../attachments/useFileChooser.tsx"
import { addFilesToDraft, changeDraft, giveBackToDraft, useOrvelDraft } from "../drafts/draft.ts"
import { ExecutionModePicker } from "../sendbox/ExecutionModePicker.tsx"
import { MessageField } from "../sendbox/MessageField.tsx"
import { MessageSurface } from "../sendbox/MessageSurface.tsx"
import { RoundButton } from "../sendbox/RoundButton.tsx"
import { openConversation } from "./openConversation.ts"
import { useTypewriterPlaceholder } from "./useTypewriterPlaceholder.ts"
import "./newConversation.css"

/** What is written here waits under this name, as in a conversation. */
const DRAFT = "nouvelle"

/** Opens a conversation with its first message. */
export default function NewConversationPage() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  // Without a layout around it, the page takes the wide form.
  const isMobile = useLayout()?.isMobile ?? false
  const field = useRef<HTMLTextAreaElement>(null)
  const { content, uploadFile: files } = useOrvelDraft(DRAFT)
  // Not part of the draft: leaving the page and coming back resets the mode to its default, while
  // text and files are kept.
  const [mode, setMode] = useState<ExecutionMode>(DEFAULT_EXECUTION_MODE)
  const [isOpening, setOpening] = useState(false)
  const taker: FileTaker = {
    onFilesAdded(paths) {
      addFilesToDraft(DRAFT, paths)
      // Puts the cursor back in the text, since files alone cannot be sent.
      field.current?.focus()
    },
  }
  const chooser = useFileChooser(taker)
  const placeholder = t("conversation.welcome.placeholder")

  // There when the message is sent.
  useEffect(() => void import("../chat/ConversationPage.tsx"), [])

  async function send(): Promise<void> {
    // The field's submit does not go through the button, so its disabled state is checked here
    // again. Blank text stops the sending even when files are attached.
    if (isOpening || content.trim() === "") return
    // Must be taken before the draft is emptied: it is both what gets sent and what is given back
    // on failure.
    const first = { input: content, files, executionMode: mode }
    setOpening(true)
    // Emptied before the wait, so the field clears at once and does not hold the sent text while
    // the conversation opens.
    changeDraft(DRAFT, () => ({ content: "", uploadFile: [] }))
    const id = await openConversation(first)
    setOpening(false)
    // An undefined id means that no conversation was opened. The user stays here with his text and
    // files back in the draft, and the chosen mode still set.
    if (id === undefined) return giveBackToDraft(DRAFT, first)
    void navigate(`/conversation/${encodeURIComponent(id)}`)
  }

  // The title is split after "— " by a lookbehind, which keeps the dash with the first part: "A —
  // B" gives "A — " and "B". The field's aria-label takes the plain translation, whereas the
  // visible placeholder goes through useTypewriterPlaceholder; that hook is called inside the
  // markup and must stay outside any condition, so that hooks run in the same order at each
  // render.
  return (
    <div className="new-conversation">
      <h1>
        {/* In two lines where there is room for one part only. */}
        {t("conversation.welcome.title")
          .split(/(?<=— )/)
          .map((part) => (
            <span key={part}>{part}</span>
          ))}
      </h1>
      <MessageSurface
        field={field}
        taker={taker}
        above={
          <AttachedFiles
            paths={files}
            onChange={(uploadFile) => changeDraft(DRAFT, () => ({ uploadFile }))}
          />
        }
        tools={
          <>
            <RoundButton
              label={t("common.fileAttach.myDevice")}
              Icon={Plus}
              busy={chooser.isBusy}
              onClick={chooser.open}
            />
            {chooser.input}
            <ExecutionModePicker value={mode} onChange={setMode} disabled={isOpening} />
          </>
        }
        actions={
          <RoundButton
            full
            label={t("common.send")}
            Icon={ArrowUp}
            busy={isOpening}
            disabled={content.trim() === ""}
            onClick={() => void send()}
          />
        }
      >
        <MessageField
          ref={field}
          minRows={isMobile ? 2 : 3}
          maxRows={isMobile ? 8 : 20}
          autoFocus={!isMobile}
          aria-label={placeholder}
          placeholder={useTypewriterPlaceholder(placeholder)}
          value={content}
          onChange={(text) => changeDraft(DRAFT, () => ({ content: text }))}
          onSubmit={() => void send()}
        />
      </MessageSurface>
      <p className="new-conversation-feedback">
        <MessageCircle aria-hidden size={16} strokeWidth={1.75} />
        <span>{t("conversation.welcome.quickActionFeedback")}</span>
      </p>
    </div>
  )
}
