import { createSubscribers } from "./subscribers.ts"

/** A state that code outside the screens also reads and changes; screens follow it with `useSyncExternalStore`. */
export interface PageStore<State> {
  get: () => State
  update: (change: (before: State) => State) => void
  subscribe: (listener: () => void) => () => void
}

export function createPageStore<State>(initial: State): PageStore<State> {
  const { subscribe, notify } = createSubscribers()
  let state = initial
  return {
    subscribe,
    get: () => state,
    update(change) {
      const after = change(state)
      if (after === state) return
      state = after
      notify()
    },
  }
}
