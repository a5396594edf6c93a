/*
 * Defines the names of the identity fields and their French labels, used both above the inputs and
 * in the sentences about refused fields.
 */
import type { FIRM_IDENTITY_FIELDS, SignatoryProfile } from "#common/settings/identity.ts"

/**
 * The profile's own `email` is left out, so the `email` key here is the firm's.
 */
export type IdentityFieldName =
  Exclude<keyof SignatoryProfile, "email"> | (typeof FIRM_IDENTITY_FIELDS)[number]

export const IDENTITY_FIELD_LABELS: Record<IdentityFieldName, string> = {
  name: "Nom et prénom",
  fonction: "Fonction",
  emailPro: "E-mail professionnel",
  formulePolitesse: "Formule de politesse",
  phone: "Téléphone",
  posture: "Posture par défaut",
  raisonSociale: "Raison sociale",
  formeJuridique: "Forme juridique",
  capital: "Capital",
  siret: "SIRET",
  rcs: "RCS",
  tvaIntracom: "TVA intracommunautaire",
  adresse: "Adresse",
  ville: "Ville",
  telephone: "Téléphone",
  email: "E-mail du cabinet",
  siteWeb: "Site web",
}

/** The label of a field as an answer of the backend names it. */
export function identityLabel(field: string): string | undefined {
  // A plain lookup would also find inherited names: "toString" would answer a function, not
  // undefined.
  return Object.hasOwn(IDENTITY_FIELD_LABELS, field)
    ? IDENTITY_FIELD_LABELS[field as IdentityFieldName]
    : undefined
}
