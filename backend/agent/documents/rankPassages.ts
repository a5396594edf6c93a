import type { Passage } from "./documentIndex.ts"
import { type Term, termsIn } from "./searchTerms.ts"

export interface Candidate {
  passage: Passage
  /** How well the index finds that it fits. */
  fit: number
}

/** What a word is worth by where it stands: the name of a document says little of each of its passages. */
const IN_TEXT = 1
const IN_PLACE = 0.6
const IN_NAME = 0.35

/** The passages that speak of the question, the best first. */
export function rankPassages(candidates: Candidate[], terms: Term[]): Passage[] {
  const held = candidates.map(({ passage: { text, place, document } }) => {
    const worth = new Map<Term, number>()
    for (const term of termsIn(document, terms)) worth.set(term, IN_NAME)
    for (const term of termsIn(place, terms)) worth.set(term, IN_PLACE)
    for (const term of termsIn(text, terms)) worth.set(term, IN_TEXT)
    return worth
  })
  // A word that every passage holds tells none of them apart.
  const rarity = new Map(
    terms.map((term) => {
      const holders = held.filter((worth) => worth.has(term)).length
      return [term, Math.log(1 + candidates.length / Math.max(1, holders))]
    }),
  )
  const worths = held.map((worth) =>
    Array.from(worth, ([term, value]) => value * rarity.get(term)!).reduce((sum, value) => sum + value, 0),
  )
  // One word of the question in common with the documents says little when others hold them all.
  const least = Math.max(0, ...worths) / 2
  return candidates
    .map(({ passage, fit }, index) => ({ passage, worth: worths[index]!, score: fit * worths[index]! ** 2 }))
    .filter(({ worth }) => worth > least)
    .sort((one, other) => other.score - one.score)
    .map(({ passage }) => passage)
}
