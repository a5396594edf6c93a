import { randomBytes } from "node:crypto"

const JETON_VALIDITE_MS = 10 * 60 * 1000

/**
 * A page chooses among folders by tokens: it never names a path, and a token keeps its meaning when the list of folders
 * changes. Each is worth one presentation, for its project, in this run.
 */
export interface SelectionTokens {
  emettreJeton(projectId: string, racineReelle: string): string
  /** The token's root, as long as it is still among those of the project. */
  consommerJeton(jeton: string, projectId: string, racinesReelles: string[]): string | null
}

export function createSelectionTokens(now: () => number): SelectionTokens {
  const offers = new Map<string, { projectId: string; racine: string; expire: number }>()
  return {
    emettreJeton(projectId, racine) {
      for (const [jeton, { expire }] of offers) if (now() > expire) offers.delete(jeton)
      const jeton = randomBytes(18).toString("base64url")
      offers.set(jeton, { projectId, racine, expire: now() + JETON_VALIDITE_MS })
      return jeton
    },
    consommerJeton(jeton, projectId, racinesReelles) {
      const offer = offers.get(jeton)
      offers.delete(jeton)
      if (!offer || offer.projectId !== projectId || now() > offer.expire) return null
      return racinesReelles.includes(offer.racine) ? offer.racine : null
    },
  }
}
