/*
 * Ties the queue of a conversation to React and starts its next command when the agent is idle.
 * Queues sit in a map outside the components, so a running turn outlives a change of screen. The
 * effect runs again whenever the queue's state changes; the end of a turn clears active and
 * thereby sets off the next command.
 */
import i18next, { type TFunction } from "i18next"
import { useEffect, useEffectEvent, useSyncExternalStore } from "react"
import { showWarning } from "#interface/foundation/links/showError.ts"
import { subscribeEventBus } from "#interface/foundation/state/eventBus.ts"
import { onLocalStateCleared } from "#interface/foundation/storage/clearLocalConversationState.ts"
import { sessionStore } from "#interface/foundation/storage/safeStorage.ts"
import { createCommandQueue, type CommandQueue } from "./createCommandQueue.ts"
import { createOtherWindows } from "./otherWindows.ts"
import { COMMAND_QUEUE_LIMITS, type QueuedCommand, type QueueRejection } from "./queuedCommands.ts"

const queues = new Map<string, CommandQueue>()

// Opens the queue if need be, so that clear also removes commands still stored for a conversation
// that was not shown since the page loaded.
subscribeEventBus("conversation.deleted", (conversationId) => commandQueueOf(conversationId).clear())
onLocalStateCleared(() => {
  // Cleared before they are forgotten, because a mounted component may still be subscribed to one.
  for (const queue of queues.values()) queue.clear()
  queues.clear()
})

function commandQueueOf(conversationId: string): CommandQueue {
  const known = queues.get(conversationId)
  if (known) return known
  const queue = createCommandQueue(conversationId, {
    storage: sessionStore,
    now: Date.now,
    otherWindows: createOtherWindows(),
    warn: (reason) => void showWarning(queueRejectionText(i18next.t, reason)),
  })
  queues.set(conversationId, queue)
  return queue
}

export function queueRejectionText(t: TFunction, reason: QueueRejection | "pausedAfterFailure"): string {
  // i18next picks the plural form by the name `count`.
  const { commands: count, files } = COMMAND_QUEUE_LIMITS
  return t(`conversation.commandQueue.${reason}`, { count, files })
}

/** A new message never overtakes those that wait. */
export function shouldQueueMessage(state: { isBusy: boolean; hasPendingCommands: boolean }): boolean {
  return state.isBusy || state.hasPendingCommands
}

/**
 * The queue of the conversation on screen. Its commands leave one at a time, each when the agent is idle; `onExecute`
 * resolves when the command's turn is over and rejects when it could not start.
 */
export function useCommandQueue({
  conversationId,
  isBusy,
  onExecute,
}: {
  conversationId: string
  isBusy: boolean
  onExecute: (command: QueuedCommand) => Promise<unknown>
}) {
  const queue = commandQueueOf(conversationId)
  const state = useSyncExternalStore(queue.subscribe, queue.get)
  // Reads the latest onExecute without being a dependency, so a new function at each render does
  // not rerun the effect.
  const startNext = useEffectEvent(() => void queue.startNext(onExecute))
  useEffect(() => {
    // Extra calls do no harm: startNext returns at once while a turn is active or the queue is
    // paused, locked or empty.
    if (!isBusy) startNext()
  }, [queue, state, isBusy])
  return {
    items: state.items,
    isPaused: state.isPaused,
    isInteractionLocked: state.isInteractionLocked,
    hasPendingCommands: state.items.length > 0,
    enqueue: queue.enqueue,
    remove: queue.remove,
    reorder: queue.reorder,
    clear: queue.clear,
    lockInteraction: queue.lockInteraction,
    unlockInteraction: queue.unlockInteraction,
    resetActiveExecution: queue.resetActiveExecution,
  }
}
