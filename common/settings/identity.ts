import type { Posture } from "#common/projects/project.ts"

/** Who signs: printed on the letters and minutes written for the user. */
export interface SignatoryProfile {
  name: string
  fonction: string
  emailPro: string
  phone: string
  formulePolitesse: string
  /** Proposed for new projects; empty to choose each time. */
  posture: Posture | ""
  /** The address of the account, which is not changed here. */
  email: string
}

export const FIRM_IDENTITY_FIELDS = [
  "raisonSociale",
  "formeJuridique",
  "capital",
  "siret",
  "rcs",
  "tvaIntracom",
  "adresse",
  "ville",
  "telephone",
  "email",
  "siteWeb",
] as const

/** Heads and closes every document written for the firm. */
export type FirmIdentity = Record<(typeof FIRM_IDENTITY_FIELDS)[number], string> & {
  peutModifier: boolean
  aLogo: boolean
}
