/** How long the agent may think before it answers, from the quickest to the most thorough. */
export const EXECUTION_MODES = {
  rapide: {
    label: "Rapide",
    description: "Répond au plus vite : une recherche simple, une reformulation.",
    contextWindow: 200_000,
  },
  equilibre: {
    label: "Équilibré",
    description: "Lit les documents utiles et vérifie avant de répondre. Convient à la plupart des demandes.",
    contextWindow: 200_000,
  },
  approfondi: {
    label: "Approfondi",
    description:
      "Croise les documents et détaille son raisonnement : analyses, comparaisons, rédactions longues.",
    contextWindow: 200_000,
  },
} as const

/**
 * Drawn from the keys above, so a mode added there is accepted here and by `isExecutionMode` at
 * once.
 */
export type ExecutionMode = keyof typeof EXECUTION_MODES

/**
 * The annotation makes the compiler refuse a default that is no longer a key.
 */
export const DEFAULT_EXECUTION_MODE: ExecutionMode = "equilibre"

export function isExecutionMode(value: unknown): value is ExecutionMode {
  // `hasOwn` rather than `in`, which would also accept inherited names such as "toString".
  return typeof value === "string" && Object.hasOwn(EXECUTION_MODES, value)
}
