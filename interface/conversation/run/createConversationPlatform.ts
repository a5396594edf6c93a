/*
 * Joins a ConversationRun, which holds the turns and their history, to a streaming client made
 * from the remaining options. A send waits for its `ready` promise, already counted as running,
 * and only then starts the turn.
 */
import type { ResponseStreamEvent } from "#interface/foundation/bridge/channelRecords.ts"
import type { ConversationPlatform } from "#interface/foundation/conversations/conversationPlatforms.ts"
import { sseMessagesClient, type ClientOptions } from "../stream/sseMessagesClient.ts"
import { ConversationRun, type PastMessage, type RunContext } from "./ConversationRun.ts"
import { whileRunning } from "./whileRunning.ts"

export interface PlatformOptions extends ClientOptions {
  conversationId: string
  context: () => RunContext
  priorMessages?: PastMessage[]
  emit: (event: ResponseStreamEvent) => void
}

export function createConversationPlatform({
  conversationId,
  context,
  priorMessages,
  emit,
  ...client
}: PlatformOptions): ConversationPlatform {
  const run = new ConversationRun(sseMessagesClient(client), context, priorMessages)
  /** Messages that wait for the backend to know their conversation. */
  const waiting = new Set<string>()
  return {
    send: (turnId, message, executionMode, ready) =>
      whileRunning(conversationId, async () => {
        waiting.add(turnId)
        try {
          // When it rejects, the id still leaves `waiting`, the turn is not started and the caller
          // gets the rejection.
          await ready
        } finally {
          waiting.delete(turnId)
        }
        return run.send(turnId, message, emit, executionMode)
      }),
    stop(target) {
      // The run expands "*" to the turns it has started, so those still waiting are stopped by id.
      // The run remembers these ids, and their later send returns without calling the backend.
      if (target === "*") for (const turnId of waiting) run.stop(turnId)
      run.stop(target)
    },
    getHistory: () => run.getHistory(),
  }
}
