export const DELAIS = {
  /** For the tool to announce that it serves the document. */
  DEMARRAGE_MS: 20_000,
  /** Between the request to end and the forced end. */
  ARRET_MS: 2_000,
  VEILLE_MS: 500,
  /** Readings in a row without a file that make it gone: an edit that replaces the file leaves its path empty for a moment. */
  ABSENCES_TOLEREES: 6,
}

export type Delais = typeof DELAIS
