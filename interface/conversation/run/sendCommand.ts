import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { localConversations } from "#interface/foundation/conversations/localConversations.ts"
import { eventBus } from "#interface/foundation/state/eventBus.ts"
import { randomHexId } from "#interface/foundation/state/randomText.ts"
import { buildMessageWithFiles } from "../drafts/attachedFiles.ts"
import { giveBackToDraft } from "../drafts/draft.ts"
import { messagesOf } from "../messages/conversationMessages.ts"
import { syncTitleFromHistory } from "../titles/autoTitle.ts"
import { whileRunning } from "./whileRunning.ts"

export interface Command {
  input: string
  /** Paths. */
  files: readonly string[]
  executionMode?: string
}

/**
 * Sends a message, shown at once, and resolves when its turn is over. When the backend does not take it, the message
 * leaves the list, which says why, and the promise rejects.
 */
export function sendCommand(conversationId: string, { input, files, executionMode }: Command): Promise<void> {
  return whileRunning(conversationId, async () => {
    const turnId = randomHexId()
    const workspace = localConversations()[conversationId]?.extra.workspace
    const text = buildMessageWithFiles(input, files, workspace)
    messagesOf(conversationId).add({
      id: turnId,
      msg_id: turnId,
      conversation_id: conversationId,
      type: "text",
      position: "right",
      content: { content: text },
      createdAt: Date.now(),
    })
    void syncTitleFromHistory(conversationId, input)
    // Even without changes, it dates the conversation's last use.
    await conversation.update.invoke({ id: conversationId, updates: {} })
    eventBus.emit("chat.history.refresh")
    try {
      const answer = await conversation.sendMessage.invoke({
        input: text,
        msg_id: turnId,
        conversation_id: conversationId,
        files: [...files],
        executionMode,
      })
      if (!answer.success) throw new Error(answer.msg)
    } catch (error) {
      messagesOf(conversationId).removeUserText(turnId)
      throw error
    }
    eventBus.emit("chat.history.refresh")
    if (files.length > 0) eventBus.emit("orvel.workspace.refresh")
  })
}

/**
 * For what the user sends from the box: what the backend does not take comes back there. Answers why it was not taken,
 * and never rejects.
 */
export async function sendOrGiveBack(conversationId: string, command: Command): Promise<string | undefined> {
  try {
    await sendCommand(conversationId, command)
    return undefined
  } catch (error) {
    giveBackToDraft(conversationId, command)
    return error instanceof Error ? error.message : ""
  }
}
