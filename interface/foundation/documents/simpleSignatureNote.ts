/** Said wherever a document leaves to be signed online. */
export const SIMPLE_SIGNATURE_NOTE =
  "Signature électronique simple : chacun signe depuis le lien reçu par courriel, sans code de confirmation."
