/*
 * Holds the waiting commands of one conversation in a page store and writes changes of the list to
 * storage, from which a new queue starts. The list changes through commit, whereas the lock and
 * the active turn live in the store alone and are gone after a reload. startNext takes a command
 * out before it runs; if the command fails while its turn is still current, giveBack puts it in
 * front again and pauses the queue. Between windows, a turn per conversation and a claim per
 * command decide who sends.
 */
import { createPageStore } from "#interface/foundation/state/pageStore.ts"
import { randomHexId } from "#interface/foundation/state/randomText.ts"
import { QUEUED_COMMANDS_KEY_BEGINNING } from "#interface/foundation/state/storageKeys.ts"
import type { SafeStorage } from "#interface/foundation/storage/safeStorage.ts"
import { distinctPaths } from "../drafts/attachedFiles.ts"
import type { OtherWindows } from "./otherWindows.ts"
import {
  EMPTY_QUEUE,
  queueFromStorage,
  queueRejection,
  reorderCommands,
  type CommandQueueState,
  type QueuedCommand,
  type QueueRejection,
} from "./queuedCommands.ts"

export interface QueueView extends CommandQueueState {
  /** The user is moving a command: none leaves. */
  isInteractionLocked: boolean
  /** Names the turn that a command has, or waits for. */
  active?: string
}

export type CommandToQueue = Pick<QueuedCommand, "input" | "files" | "executionMode">

export interface QueueSurroundings {
  storage: SafeStorage
  now: () => number
  otherWindows: OtherWindows
  /** Tells the user why a command was refused, or why the queue stands still. */
  warn: (reason: QueueRejection | "pausedAfterFailure") => void
}

export type CommandQueue = ReturnType<typeof createCommandQueue>

/** The commands of one conversation. They survive a reload of the window. */
export function createCommandQueue(
  conversationId: string,
  { storage, now, otherWindows, warn }: QueueSurroundings,
) {
  const key = QUEUED_COMMANDS_KEY_BEGINNING + conversationId
  const stored = queueFromStorage(storage.getJson(key))
  const store = createPageStore<QueueView>({ ...stored, isInteractionLocked: false })
  if (stored.items.length > 0) log("restored", { itemCount: stored.items.length, isPaused: stored.isPaused })

  function log(event: string, fields: object = {}): void {
    console.info("[conversation-command-queue]", { conversationId, event, ...fields })
  }

  // A key left out of `changes` keeps its value: callers that omit active leave the running turn
  // alone, while an explicit undefined ends it.
  function commit(changes: CommandQueueState & Pick<QueueView, "active">): void {
    const { items } = changes
    const isPaused = changes.isPaused && items.length > 0
    store.update((before) => ({ ...before, ...changes, isPaused }))
    if (!storage.set(key, items.length > 0 ? JSON.stringify({ items, isPaused }) : null))
      console.warn("[conversation-command-queue] Failed to persist queue state:", conversationId)
  }

  // Asked twice by startNext, since the queue may be paused, locked or emptied while it waits for
  // its turn.
  function nextCommand(): QueuedCommand | undefined {
    const { items, isPaused, isInteractionLocked } = store.get()
    return isPaused || isInteractionLocked ? undefined : items[0]
  }

  function setLocked(isInteractionLocked: boolean): void {
    log(isInteractionLocked ? "interaction-locked" : "interaction-unlocked", pending())
    store.update((before) => ({ ...before, isInteractionLocked }))
  }

  function pending() {
    return { pendingItemCount: store.get().items.length }
  }

  // Skips the limits on purpose of keeping the command: 20 waiting ones may become 21, and enqueue
  // then refuses until 19 are left.
  function giveBack(command: QueuedCommand, error: unknown): void {
    console.error("[conversation-command-queue] Failed to execute queued command:", error)
    log("execute-failed", { item: summary(command), error: error instanceof Error ? error.message : error })
    // Under a new name: its old one is spent.
    const items = [{ ...command, id: randomHexId() }, ...store.get().items]
    commit({ items, isPaused: true, active: undefined })
    warn("pausedAfterFailure")
  }

  return {
    get: store.get,
    subscribe: store.subscribe,

    enqueue({ input, files, executionMode }: CommandToQueue): QueuedCommand | null {
      const command: QueuedCommand = {
        id: randomHexId(),
        input,
        files: distinctPaths(files),
        ...(executionMode && { executionMode }),
        createdAt: now(),
      }
      const { items, isPaused } = store.get()
      // The limits are checked on the list as it would become, so the 20th command is let in and
      // the 21st refused.
      const next = { items: [...items, command], isPaused }
      const reason = queueRejection(next)
      const fields = { item: summary(command), currentItemCount: items.length }
      if (reason) {
        log("enqueue-rejected", { reason, ...fields })
        warn(reason)
        return null
      }
      log("enqueued", fields)
      commit(next)
      return command
    },

    remove(commandId: string): void {
      log("removed", { commandId })
      // Lifts a pause too, even when no command has this id.
      commit({ items: store.get().items.filter(({ id }) => id !== commandId), isPaused: false })
    },

    reorder(activeCommandId: string, overCommandId: string): void {
      const { items } = store.get()
      const moved = reorderCommands(items, activeCommandId, overCommandId)
      // The same list means that nothing moved; going on would lift the pause for a command
      // dropped where it was.
      if (moved === items) return
      log("reordered", { activeCommandId, overCommandId })
      commit({ items: moved, isPaused: false })
    },

    clear(): void {
      log("cleared")
      // Ending the turn here keeps a running command that fails later from coming back into the
      // cleared queue.
      commit({ ...EMPTY_QUEUE, active: undefined })
    },

    lockInteraction: () => setLocked(true),
    unlockInteraction: () => setLocked(false),

    /** The user stopped the turn: its command is over, and the next one may leave. */
    resetActiveExecution(reason: string): void {
      if (!store.get().active) return
      log("execution-reset", { reason, ...pending() })
      // The command is not cancelled: its execute runs on, and where locks exist the next turn
      // waits in takeTurn until it settles.
      store.update((before) => ({ ...before, active: undefined }))
    },

    /**
     * Hands the first command over, unless something holds it. `execute` resolves when the command's turn is over, and
     * rejects when the command could not start: it then comes back, and the queue waits for the user.
     */
    async startNext(execute: (command: QueuedCommand) => Promise<unknown>): Promise<void> {
      if (store.get().active || !nextCommand()) return
      // A fresh name for each call lets it notice, after a wait, that a stop or clear has ended
      // its turn.
      const turn = randomHexId()
      const isCurrent = () => store.get().active === turn
      store.update((before) => ({ ...before, active: turn }))
      await otherWindows.takeTurn(conversationId, async () => {
        const command = nextCommand()
        if (!command || !isCurrent()) return
        const rest = store.get().items.slice(1)
        log("dequeued", { item: summary(command), remainingItemCount: rest.length })
        // Saved as gone before it is sent, so that a reload during the turn does not send it
        // again.
        commit({ items: rest, isPaused: false })
        // When another window has sent this command, the copy is already off the list and the turn
        // ends without execute.
        if (!(await otherWindows.claim(command.id))) return
        log("turn-started", pending())
        try {
          await execute(command)
          log("turn-finished", pending())
        } catch (error) {
          if (isCurrent()) giveBack(command, error)
        }
      })
      // Also reached by the early returns above. The check spares the name of a later turn that
      // began after a stop.
      if (isCurrent()) store.update((before) => ({ ...before, active: undefined }))
    },
  }
}

/**
 * What the log shows of a command: whitespace runs shrink to one space and the preview ends at 120
 * characters, while inputLength counts the text as typed.
 */
function summary({ id, createdAt, input, files }: QueuedCommand) {
  const preview = input.replace(/\s+/g, " ").trim().slice(0, 120)
  return { id, createdAt, inputLength: input.length, fileCount: files.length, preview }
}
