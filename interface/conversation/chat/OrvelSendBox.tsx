/*
 * Joins the draft, the queue, the execution mode and the model of one conversation into the area
 * below its messages. Text and files gather in the draft; sending takes the files out of it and
 * passes them with the text and the current mode to `useConversationSending`. A queued command can
 * come back to the box with its mode, while the answer to a question of the agent goes straight to
 * `sendCommand`. The text field is shared by reference so that these actions can give it the
 * focus.
 */
import { Folder } from "lucide-react"
import { useEffect, useRef, useState } from "react"
import { useTranslation } from "react-i18next"
import {
  DEFAULT_EXECUTION_MODE,
  EXECUTION_MODES,
  type ExecutionMode,
} from "#common/conversation/executionModes.ts"
import { lastSegment } from "#interface/foundation/files/filePaths.ts"
import { AttachedFiles } from "../attachments/AttachedFiles.tsx"
import type { QueuedCommand } from "../queue/queuedCommands.ts"
import { executionModeOf, setExecutionMode } from "../run/executionMode.ts"
import { putFirstMessageInDraft, sendFirstMessage } from "../run/firstMessage.ts"
import { useRunState, useStatusLine, useTokenUsage } from "../run/runStatus.ts"
import { sendCommand } from "../run/sendCommand.ts"
import { useConversationSending } from "../run/useConversationSending.ts"
import { AttachMenu } from "../sendbox/AttachMenu.tsx"
import { Chip } from "../sendbox/Chip.tsx"
import { ExecutionModePicker } from "../sendbox/ExecutionModePicker.tsx"
import { pathOf } from "../sendbox/mentions/selectedItems.ts"
import { ProcessingBar } from "../sendbox/ProcessingBar.tsx"
import { QueuedCommandsPanel } from "../sendbox/QueuedCommandsPanel.tsx"
import { SendBox } from "../sendbox/SendBox.tsx"
import { ContextUsageRing } from "../usage/ContextUsageRing.tsx"
import type { ModelSelection } from "./models/useModelSelection.ts"
import { useModelQuotaFallback } from "./models/useModelQuotaFallback.ts"
import { PendingQuestion } from "./PendingQuestion.tsx"
import { useMessageDraft } from "./useMessageDraft.ts"

interface OrvelSendBoxProps {
  conversationId: string
  modelSelection: ModelSelection
}

/** All that stands below the messages: what the agent asks or does, what waits for it, and the box. */
export function OrvelSendBox({ conversationId, modelSelection }: OrvelSendBoxProps) {
  const { t } = useTranslation()
  // Handed to `SendBox`, and focused from here after a command is taken back, files are added or a
  // question is answered.
  const field = useRef<HTMLTextAreaElement>(null)
  const draft = useMessageDraft(conversationId)
  const { isBusy, queue, send, edit, stop } = useConversationSending(conversationId)
  // Read once, at mount: a new `conversationId` alone would not change it, so the parent has to
  // remount the box, as `ConversationPage` does with its key.
  const [mode, setMode] = useState(() => executionModeOf(conversationId) ?? DEFAULT_EXECUTION_MODE)
  // Undefined hides the usage ring, whereas a count of 0 still draws it. The limit of the ring
  // follows the chosen mode, so changing the mode changes the share shown for the same tokens.
  const totalTokens = useTokenUsage(conversationId)
  useModelQuotaFallback(conversationId, modelSelection)

  // Also disables the box and picks its placeholder.
  const hasModel = modelSelection.currentModel !== undefined
  // Runs again when a model appears or goes. With a model, the first message is sent; without one,
  // it is put in the draft, where the user can still see it.
  useEffect(() => {
    if (hasModel) void sendFirstMessage(conversationId)
    else putFirstMessageInDraft(conversationId)
  }, [conversationId, hasModel])

  // Stored for the conversation as well as in the state: the state redraws the picker, and the
  // stored value is what the next mount starts from.
  const chooseMode = (chosen: ExecutionMode) => {
    setExecutionMode(conversationId, chosen)
    setMode(chosen)
  }
  // Brings a queued command back for editing. One that carries no mode leaves the current choice
  // as it is; one that does also changes the mode stored for the conversation.
  const takeBack = (command: QueuedCommand) => {
    edit(command)
    if (command.executionMode) chooseMode(command.executionMode)
    field.current?.focus()
  }
  // Serves both the box and the attach menu, so files end up in the same draft whichever way they
  // came.
  const addFiles = (paths: string[]) => {
    draft.addFiles(paths)
    field.current?.focus()
  }
  // Plain strings and items marked as files are left out; what remains is shown as folder chips.
  // Closing a chip filters `draft.items` by identity, so these must stay the very objects of the
  // draft and not copies.
  const folders = draft.items.filter((item) => typeof item !== "string" && !item.isFile)

  // `takeFiles` is called at the moment of sending, so the message carries the files attached by
  // then. The picker is locked while the agent is busy, but `takeBack` can still change the mode.
  return (
    <div className="chat-foot">
      <PendingQuestion
        busy={isBusy || queue.isInteractionLocked}
        onAnswer={(input) => {
          // The form goes away with its focus.
          field.current?.focus()
          // Sent with no files, so those in the draft stay there for the next message. The promise
          // is returned because `PendingQuestion` waits for it: should sending fail, the form
          // comes back as it was filled.
          return sendCommand(conversationId, { input, files: [], executionMode: mode })
        }}
      />
      <QueuedCommandsPanel
        items={queue.items}
        interactionLocked={queue.isInteractionLocked}
        onInteractionLock={queue.lockInteraction}
        onInteractionUnlock={queue.unlockInteraction}
        onEdit={takeBack}
        onReorder={queue.reorder}
        onRemove={queue.remove}
        onClear={queue.clear}
      />
      <ProcessingBar
        thought={useStatusLine(conversationId)}
        running={isBusy}
        since={useRunState(conversationId).debut}
      />
      <SendBox
        conversationId={conversationId}
        field={field}
        value={draft.content}
        onChange={draft.setText}
        onSend={(input) => send({ input, files: draft.takeFiles(), executionMode: mode })}
        onStop={stop}
        loading={isBusy}
        disabled={!hasModel}
        placeholder={t(hasModel ? "conversation.chat.sendMessageTo" : "conversation.chat.noModelSelected")}
        onFilesAdded={addFiles}
        selectedWorkspaceItems={draft.items}
        onSelectedWorkspaceItemsChange={draft.chooseItems}
        prefix={
          <>
            <AttachedFiles paths={draft.files} onChange={draft.setFiles} />
            {folders.length > 0 && (
              <div className="send-chips">
                {folders.map((folder) => (
                  <Chip
                    key={pathOf(folder)}
                    label={lastSegment(pathOf(folder))}
                    Icon={Folder}
                    onClose={() => draft.chooseItems(draft.items.filter((item) => item !== folder))}
                  />
                ))}
              </div>
            )}
          </>
        }
        tools={
          <>
            <AttachMenu conversationId={conversationId} onFilesAdded={addFiles} />
            <ExecutionModePicker value={mode} onChange={chooseMode} disabled={isBusy} />
          </>
        }
        sendButtonPrefix={
          totalTokens !== undefined && (
            <ContextUsageRing
              tokenUsage={{ totalTokens }}
              contextLimit={EXECUTION_MODES[mode].contextWindow}
            />
          )
        }
      />
    </div>
  )
}
