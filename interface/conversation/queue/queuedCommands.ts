import { isExecutionMode, type ExecutionMode } from "#common/conversation/executionModes.ts"
import { distinctPaths } from "../drafts/attachedFiles.ts"
import { plainObjectList } from "../stream/plainRecords.ts"

/** A message that waits for the agent to be idle. */
export interface QueuedCommand {
  id: string
  /** As it was typed. */
  input: string
  files: string[]
  executionMode?: ExecutionMode
  createdAt: number
}

/** The first command is the next to leave. One that could not pauses the queue. */
export interface CommandQueueState {
  items: readonly QueuedCommand[]
  isPaused: boolean
}

export const EMPTY_QUEUE: CommandQueueState = { items: [], isPaused: false }

export const COMMAND_QUEUE_LIMITS = {
  commands: 20,
  inputLength: 20_000,
  files: 50,
  storedBytes: 256 * 1024,
}

/** Each names its text in the dictionaries. */
export type QueueRejection = "queueFull" | "emptyInput" | "inputTooLong" | "tooManyFiles" | "queueTooLarge"

export function queueRejection(state: CommandQueueState): QueueRejection | undefined {
  const { items } = state
  if (items.length > COMMAND_QUEUE_LIMITS.commands) return "queueFull"
  if (items.some(({ input }) => input.trim() === "")) return "emptyInput"
  if (items.some(({ input }) => input.length > COMMAND_QUEUE_LIMITS.inputLength)) return "inputTooLong"
  if (items.some(({ files }) => files.length > COMMAND_QUEUE_LIMITS.files)) return "tooManyFiles"
  const { length } = new TextEncoder().encode(JSON.stringify(state))
  return length > COMMAND_QUEUE_LIMITS.storedBytes ? "queueTooLarge" : undefined
}

/** A queue read back from storage, without what is damaged or passes the limits. */
export function queueFromStorage(stored: unknown): CommandQueueState {
  const { items, isPaused } = Object(stored) as { items?: unknown; isPaused?: unknown }
  const known = plainObjectList(items)
    .filter(isCommand)
    .map(({ executionMode, ...command }) => ({
      ...command,
      files: distinctPaths(command.files),
      ...(isExecutionMode(executionMode) && { executionMode }),
    }))
    .filter((command) => !queueRejection({ items: [command], isPaused: false }))
  // The command that came back to a paused queue was let in before the others, and takes the place of none.
  const back = isPaused === true ? known.slice(0, 1) : []
  let others = known.slice(back.length, back.length + COMMAND_QUEUE_LIMITS.commands)
  while (queueRejection({ items: others, isPaused: false })) others = others.slice(0, -1)
  return { items: [...back, ...others], isPaused: back.length > 0 }
}

function isCommand(value: Record<string, unknown>): value is Record<string, unknown> & QueuedCommand {
  const { id, input, files, createdAt } = value
  return (
    typeof id === "string" &&
    typeof input === "string" &&
    Array.isArray(files) &&
    files.every((path) => typeof path === "string") &&
    Number.isFinite(createdAt)
  )
}

/** Puts one command where another stands; the same list when there is nothing to move. */
export function reorderCommands(
  items: readonly QueuedCommand[],
  activeId: string,
  overId: string,
): readonly QueuedCommand[] {
  const from = items.findIndex(({ id }) => id === activeId)
  const to = items.findIndex(({ id }) => id === overId)
  if (from < 0 || to < 0 || from === to) return items
  return items.toSpliced(from, 1).toSpliced(to, 0, items[from]!)
}
