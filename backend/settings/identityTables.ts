import type { FirmIdentity, SignatoryProfile } from "#common/settings/identity.ts"
import type { StoredFile } from "#backend/storage/fileStore.ts"
import { recordTable } from "#backend/storage/recordTable.ts"

/** One per person, under the person's identifier. */
export const profiles = recordTable<Partial<Omit<SignatoryProfile, "email">>>("signatory_profile")

/** One per firm. */
export const firmIdentities = recordTable<
  Partial<Omit<FirmIdentity, "peutModifier" | "aLogo">> & { logo?: StoredFile | null }
>("firm_identity")
