/** Serves the backend public pages as a browser shows them once their scripts have run. */
export interface ReferenceReader {
  /** Rejects when it cannot start: the backend then does without. */
  startReferenceBridge(): Promise<void>
  /** What the backend needs to reach it; empty until it has started. */
  referenceEnv(): Record<string, string>
}

export function createReferenceReader(): ReferenceReader {
  return {
    startReferenceBridge: async () => {
      throw new Error("il ne fait pas partie de cette version")
    },
    referenceEnv: () => ({}),
  }
}
