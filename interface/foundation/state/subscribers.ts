/** The screens that follow a store of the page; told in the order they came. */
export interface Subscribers {
  /** Answers the function that stops following. */
  subscribe(listener: () => void): () => void
  notify(): void
}

export function createSubscribers(): Subscribers {
  // Replaced at each change: one who comes or goes while the others are told changes nothing for them.
  let listeners: readonly { tell: () => void }[] = []
  return {
    subscribe(listener) {
      const entry = { tell: listener }
      listeners = [...listeners, entry]
      return () => {
        listeners = listeners.filter((other) => other !== entry)
      }
    },
    notify() {
      for (const { tell } of listeners) tell()
    },
  }
}
