import { recordTable } from "#backend/storage/recordTable.ts"

/** The proof that a person accepted one version of the terms of use; the record's creation is the time. */
export interface TermsAcceptance {
  userId: string
  termsVersion: string
}

export const termsAcceptances = recordTable<TermsAcceptance>("terms_acceptance")
