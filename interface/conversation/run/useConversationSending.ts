import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { isRunning } from "#interface/foundation/conversations/runState.ts"
import { giveBackToDraft } from "../drafts/draft.ts"
import type { CommandToQueue } from "../queue/createCommandQueue.ts"
import type { QueuedCommand } from "../queue/queuedCommands.ts"
import { shouldQueueMessage, useCommandQueue } from "../queue/useCommandQueue.ts"
import { useRunState } from "./runStatus.ts"
import { sendCommand, sendOrGiveBack } from "./sendCommand.ts"

/** What a send box does with the user's messages: one turn at a time, the others in the queue, nothing lost. */
export function useConversationSending(conversationId: string) {
  const isBusy = useRunState(conversationId).enCours
  const queue = useCommandQueue({
    conversationId,
    isBusy,
    onExecute: (command) => sendCommand(conversationId, command),
  })
  return {
    isBusy,
    queue,

    /** Answers why the message was not taken, once that is known; it has then come back to the draft. */
    async send(command: CommandToQueue): Promise<string | undefined> {
      const { hasPendingCommands } = queue
      // A second message may come before the first one is drawn.
      if (!shouldQueueMessage({ isBusy: isRunning(conversationId), hasPendingCommands }))
        return sendOrGiveBack(conversationId, command)
      if (!queue.enqueue(command)) giveBackToDraft(conversationId, command)
      return undefined
    },

    /** Takes a waiting command back into the box. */
    edit(command: QueuedCommand): void {
      queue.remove(command.id)
      giveBackToDraft(conversationId, command)
    },

    async stop(): Promise<void> {
      // First: by the time the answer comes, the next command may have left.
      queue.resetActiveExecution("stop")
      await conversation.stopStream.invoke({ conversation_id: conversationId })
    },
  }
}
