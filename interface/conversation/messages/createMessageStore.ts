import { createSubscribers, type Subscribers } from "#interface/foundation/state/subscribers.ts"
import { buildMessageIndex, mergeStreamMessage } from "./mergeStreamMessage.ts"
import { isUserText, type UiMessage } from "./uiMessage.ts"
import { withStoredMessages } from "./withStoredMessages.ts"

/** The rows of one conversation. */
export interface MessageStore extends Pick<Subscribers, "subscribe"> {
  /** A new list after each change, with the same object for each row that did not change. */
  get(): readonly UiMessage[]
  /** Shown at once: what the user does himself. */
  add(message: UiMessage): void
  /** Shown with the next frame: an answer tells hundreds of pieces a second. */
  merge(message: UiMessage): void
  /** Takes back what the user sent, when the backend did not take it. */
  removeUserText(turnId: string): void
  hydrate(stored: readonly UiMessage[]): void
}

export function createMessageStore(onNextFrame: (run: () => void) => void): MessageStore {
  const { subscribe, notify } = createSubscribers()
  let list: readonly UiMessage[] = []
  let index = buildMessageIndex(list)
  let waiting: UiMessage[] = []

  function mergeWaiting(): void {
    if (waiting.length === 0) return
    const next = [...list]
    let changed = false
    for (const message of waiting) changed = mergeStreamMessage(message, next, index) || changed
    waiting = []
    if (!changed) return
    list = next
    notify()
  }

  function replace(change: (before: readonly UiMessage[]) => UiMessage[]): void {
    mergeWaiting()
    list = change(list)
    index = buildMessageIndex(list)
    notify()
  }

  const store: MessageStore = {
    subscribe,
    get: () => list,
    add(message) {
      waiting.push(message)
      mergeWaiting()
    },
    merge(message) {
      if (waiting.length === 0) onNextFrame(mergeWaiting)
      waiting.push(message)
    },
    removeUserText: (turnId) =>
      replace((before) => before.filter((row) => !(isUserText(row) && row.msg_id === turnId))),
    hydrate: (stored) => replace((before) => withStoredMessages(before, stored)),
  }
  return store
}
