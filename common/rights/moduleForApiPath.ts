/*
 * Maps an API address to the module whose rights apply. The address is reduced to its path and cut
 * into segments; the first one selects either the table of project sub-paths or the table of
 * top-level paths. Work packages are decided apart, because their module depends on a deeper
 * segment. An address that fits nothing gives undefined, which callers must handle.
 */
import type { ModuleKey } from "./rights.ts"

/** The registry of mails has API paths of its own but no level in the rights model. */
export type ApiModule = ModuleKey | "courrier"

/**
 * Keyed by the segment after the project's id, as in `operation/42/journal`.
 */
const BY_PROJECT_SEGMENT: Record<string, ApiModule> = {
  journal: "journal",
  reserves: "reserves",
  financier: "financier",
  situations: "financier",
  "devis-travaux": "financier",
  avenants: "financier",
  plannings: "planning",
  consultation: "offres",
  annuaire: "annuaire",
  participants: "annuaire",
  entreprises: "annuaire",
  "points-360": "point360",
  "vue-360": "point360",
  documents: "documents",
  courrier: "courrier",
  "pv-pieces": "reunions",
}

const BY_FIRST_SEGMENT: Record<string, ApiModule> = {
  journal: "journal",
  cr: "reunions",
  action: "reunions",
  annotation: "reunions",
  preuve: "reunions",
  "pv-piece": "reunions",
  telephone: "reunions",
  "reunion-libre": "reunions",
  reserves: "reserves",
  situations: "financier",
  "pieces-situations": "financier",
  "devis-travaux": "financier",
  avenants: "financier",
  cautions: "financier",
  concessions: "financier",
  "mises-en-demeure": "financier",
  "pieces-cie": "financier",
  "pieces-prorata": "financier",
  "memos-cie": "financier",
  partages: "financier",
  financier: "financier",
  signature: "financier",
  plannings: "planning",
  consultation: "offres",
  "points-360": "point360",
  courrier: "courrier",
}

/** Which module's rights decide on a call to this API address. */
export function moduleForApiPath(url: string): ApiModule | undefined {
  // Skips the ids: `operation/42/lots/7/marche` gives first `operation`, third `lots`, fifth
  // `marche`. Empty segments are dropped first, so doubled slashes don't shift the positions.
  const [first, , third, , fifth] = pathOf(url)
    .replace(/^\/?api\//, "")
    .split("/")
    .filter(Boolean)
  if (first === undefined) return undefined
  // A bare `operation/42` has no third segment and goes on to the last lookup, where `operation`
  // is not listed.
  if (first === "operation" && third !== undefined) {
    if (third === "lots") return fifth === "marche" ? "offres" : undefined
    return lookUp(BY_PROJECT_SEGMENT, third)
  }
  // Without the project prefix the same word stands two places earlier, third instead of fifth.
  if (first === "lots") return third === "marche" ? "offres" : "financier"
  return lookUp(BY_FIRST_SEGMENT, first)
}

function lookUp(table: Record<string, ApiModule>, key: string): ApiModule | undefined {
  // An own-property test, since a plain index would return inherited members for keys such as
  // `constructor`.
  return Object.hasOwn(table, key) ? table[key] : undefined
}

function pathOf(url: string): string {
  try {
    // The base only lets relative addresses parse; `pathname` leaves out host and query.
    return new URL(url, "http://localhost").pathname
  } catch {
    return url
  }
}
