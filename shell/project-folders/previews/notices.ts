/**
 * Passes a notice to its listeners one after the other, in order of subscription; one that throws
 * is logged and doesn't keep the rest from hearing it.
 */
export interface Notices<Notice> {
  /** Answers what ends the subscription. */
  ecouter(listener: (notice: Notice) => void): () => void
  signaler(notice: Notice): void
}

export function createNotices<Notice>(): Notices<Notice> {
  const listeners = new Set<(notice: Notice) => void>()
  return {
    ecouter(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    signaler(notice) {
      for (const listener of listeners) {
        try {
          listener(notice)
        } catch (error) {
          console.error("[apercu] avis non transmis :", error)
        }
      }
    },
  }
}
